#include "sdk/core/tasks/RetryHelper.h"

#include "sdk/core/logging/Log.h"
#include "sdk/core/util/MultiPreconditions.h"

#include <QTime>

namespace {

double SecondsOf(std::chrono::milliseconds delay) { return std::chrono::duration<double>(delay).count(); }

} // namespace

RetryHelper::RetryHelper(const QString& name, const RetryPolicy& policy) : _name(name), _policy(policy) {
    MultiPreconditions checks;
    checks.True(policy.RetryIntervalMultiplier >= 1);
    checks.True(policy.MaxRetryDelay >= 0ms);
    checks.True(policy.MaxRetries >= 0, "For infinite retries, set maxRetries to int.MaxValue");
    checks.True(policy.InitialDelay >= 0ms);
    if (policy.RetryIntervalMultiplier == 1)
        Log<RetryHelper>::Warn("Linear back-off is not recommended");
    if (policy.InitialDelay == 0ms)
        Log<RetryHelper>::Warn("Initial retry delay should not be zero");
}

void RetryHelper::ForceRetryNow() { std::exchange(_forced, std::make_shared<TaskSource<void>>())->Set(); }

std::chrono::milliseconds RetryHelper::DelayAfter(std::chrono::milliseconds delay) const {
    const double next = static_cast<double>(delay.count()) * _policy.RetryIntervalMultiplier;
    return next < static_cast<double>(_policy.MaxRetryDelay.count())
               ? std::chrono::milliseconds(static_cast<int64_t>(next))
               : _policy.MaxRetryDelay;
}

void RetryHelper::LogFailure(std::chrono::milliseconds delay, const ErrorInfo& error) const {
    Log<RetryHelper>::Warn("{0}: Failed, will retry in {1} seconds.  Error: {2}", _name, SecondsOf(delay), error);
}

void RetryHelper::LogFault(std::chrono::milliseconds delay, const std::exception_ptr& error) const {
    Log<RetryHelper>::Warn("{0}: Faulted, will retry in {1} seconds.", _name, SecondsOf(delay), error);
}

void RetryHelper::LogRetry(int32_t number, std::chrono::milliseconds delay) const {
    Log<RetryHelper>::Info("{0}: retrying number {1} with delay time of {2}", _name, number,
                           QTime(0, 0).addMSecs(static_cast<int>(delay.count())).toString("HH:mm:ss"));
}
