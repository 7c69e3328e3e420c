#include "sdk/core/threading/TimeUtil.h"

#include <atomic>
#include <limits>

namespace {

constexpr int64_t none = std::numeric_limits<int64_t>::min();
constexpr int64_t earliest = -62'135'596'800; // the year 1
constexpr int64_t latest = 253'402'300'799;   // the end of the year 9999
constexpr int64_t longestCorrection = 5 * 60; // by which a clock that went well is set back
std::atomic<int64_t> overridden = none;

} // namespace

QDateTime TimeUtil::CurrentDateTime() {
    const int64_t fixed = overridden;
    return fixed == none ? QDateTime::currentDateTimeUtc() : QDateTime::fromMSecsSinceEpoch(fixed, Qt::UTC);
}

int64_t TimeUtil::RestOf(int64_t end, int64_t wholeWait) {
    const int64_t rest = end - CurrentTimestamp();
    return rest > 0 && rest <= wholeWait + longestCorrection ? std::min(rest, wholeWait) : 0;
}

QDateTime TimeUtil::TimestampToDateTime(int64_t seconds) {
    return QDateTime::fromSecsSinceEpoch(std::clamp(seconds, earliest, latest), Qt::UTC);
}

QDateTime TimeUtil::MillisecondsTimestampToDateTime(int64_t milliseconds) {
    return QDateTime::fromMSecsSinceEpoch(std::clamp(milliseconds, earliest * 1000, latest * 1000 + 999), Qt::UTC);
}

void TimeUtil::Override(const std::optional<QDateTime>& time) { overridden = time ? time->toMSecsSinceEpoch() : none; }
