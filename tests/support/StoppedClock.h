#pragma once

#include "sdk/core/threading/TimeUtil.h"

// The calendar stands still for as long as it exists, so that a busy machine does not come too late for an event.
struct StoppedClock {
    StoppedClock() { TimeUtil::Override(TimeUtil::CurrentDateTime()); }
    ~StoppedClock() { TimeUtil::Override({}); }
    StoppedClock(const StoppedClock&) = delete;
    StoppedClock& operator=(const StoppedClock&) = delete;
};
