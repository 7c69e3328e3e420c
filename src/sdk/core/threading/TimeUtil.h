#pragma once

#include <QDateTime>

#include <optional>

// The time of day, for what is shown, sent or stored. What waits or measures uses the frame clock.
class TimeUtil {
public:
    static QDateTime CurrentDateTime(); // UTC
    static int64_t CurrentTimestamp() { return DateTimeToTimestamp(CurrentDateTime()); }
    static int64_t CurrentMilliseconds() { return CurrentDateTime().toMSecsSinceEpoch(); }

    static int64_t DateTimeToTimestamp(const QDateTime& time) { return time.toMSecsSinceEpoch() / 1000; }

    // Of a wait whose end was stored in seconds, and never longer than the whole wait. None if it began long after
    // now: the device's clock was ahead then.
    static int64_t RestOf(int64_t end, int64_t wholeWait);

    // What peers send may be any number: a time that no calendar has becomes the nearest that it has.
    static QDateTime TimestampToDateTime(int64_t seconds);
    static QDateTime MillisecondsTimestampToDateTime(int64_t milliseconds);

    static void Override(const std::optional<QDateTime>& time); // the time stands still there; none for the device's
};
