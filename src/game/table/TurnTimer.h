#pragma once

#include "sdk/core/FrameClock.h"

struct ITimerListener {
    virtual ~ITimerListener() = default;
    virtual void OnTimeUpdated() {}
    virtual void OnTimeEnded() {}
    virtual void OnTimeStopped() {}
};

// How long a player may take for the turn.
class TurnTimer {
public:
    explicit TurnTimer(ITimerListener& listener);

    void Start(std::chrono::milliseconds duration) { Start(duration, duration); }
    void Start(std::chrono::milliseconds remaining, std::chrono::milliseconds duration);
    void Update(std::chrono::milliseconds duration); // the same turn has more time
    void Stop();                                     // also after its end
    void Pause(bool isPaused);

    bool IsRunning() const { return _isRunning; }
    std::chrono::milliseconds Remaining() const;
    float Ratio() const { return static_cast<float>(Remaining().count()) / static_cast<float>(_duration.count()); }

private:
    void Tick();

    ITimerListener& _listener;
    std::chrono::milliseconds _duration{1};
    std::chrono::milliseconds _end{};
    std::optional<std::chrono::milliseconds> _pausedAt;
    bool _isRunning = false;

public:
    Lifetime lifetime;
};
