#pragma once

#include "sdk/core/Timer.h"

#include <optional>

// Tells `OnUpdate` once an interval, first at the next frame or after the initial delay. A pause of the game is one
// interval, however long it was.
class PeriodicJobScheduler {
public:
    explicit PeriodicJobScheduler(std::chrono::milliseconds interval) : _interval(std::max(interval, 1ms)) {}

    bool Start(std::chrono::milliseconds initialDelay = 0ms) { // false if it runs already
        if (std::exchange(_isRunning, true))
            return false;
        _timer.Start(initialDelay, [this] {
            _timer.Repeat(_interval, [this] { OnUpdate.Raise(); }); // first, because a handler may stop it
            OnUpdate.Raise();
        });
        return true;
    }
    bool Stop() {
        _timer.Cancel();
        return std::exchange(_isRunning, false);
    }

    Event<> OnUpdate;

private:
    const std::chrono::milliseconds _interval;
    bool _isRunning = false;
    Timer _timer;
};
