#include "game/table/TurnTimer.h"

TurnTimer::TurnTimer(ITimerListener& listener) : _listener(listener) {
    FrameClock::Instance().Each(FrameStep::TurnTimers, lifetime, [this] { Tick(); });
}

std::chrono::milliseconds TurnTimer::Remaining() const {
    return _end - _pausedAt.value_or(FrameClock::Instance().Now());
}

void TurnTimer::Start(std::chrono::milliseconds remaining, std::chrono::milliseconds duration) {
    const auto now = FrameClock::Instance().Now();
    _isRunning = true;
    _duration = std::max(duration, 1ms);
    _end = now + remaining;
    if (_pausedAt)
        _pausedAt = now;
}

void TurnTimer::Update(std::chrono::milliseconds duration) {
    const auto now = FrameClock::Instance().Now();
    _isRunning = true;
    _duration = std::max(duration, 1ms);
    _end = now + duration;
    if (_pausedAt)
        _pausedAt = now;
    _listener.OnTimeUpdated();
}

void TurnTimer::Stop() {
    _isRunning = false;
    _listener.OnTimeStopped();
}

void TurnTimer::Pause(bool isPaused) {
    const auto now = FrameClock::Instance().Now();
    if (isPaused && !_pausedAt)
        _pausedAt = now;
    else if (!isPaused && _pausedAt)
        _end += now - *std::exchange(_pausedAt, std::nullopt);
}

void TurnTimer::Tick() {
    if (!_isRunning || _pausedAt)
        return;
    _listener.OnTimeUpdated();
    if (Remaining() > 0ms || !_isRunning)
        return;
    _isRunning = false;
    _listener.OnTimeEnded();
}
