#include "game/foundation/performance/FpsLogger.h"

#include "game/foundation/Logger.h"

FpsLogger::FpsLogger() {
    FrameClock::Instance().Each(FrameStep::FrameRateTracker, lifetime, [this] { Update(); });
}

void FpsLogger::Update() {
    const auto length = FrameClock::Instance().FrameTime();
    if (length <= 0ms)
        return;
    _current = static_cast<int>(1s / length);
    _highest = std::max(_highest, _current);
    _lowest = _lowest <= 0 ? _current : std::min(_lowest, _current);
    if (FrameClock::Instance().Now() > _next)
        Snap();
}

void FpsLogger::Snap() {
    _total += _current;
    ++_count;
    _next = FrameClock::Instance().Now() + _interval;
    OnSnap.Raise(_current);
}

void FpsLogger::StartFpsSnapsWithInterval(std::chrono::milliseconds interval) {
    FpsLogger* logger = Find();
    if (!logger)
        return;
    logger->_interval = interval;
    logger->_total = logger->_count = logger->_highest = logger->_lowest = 0;
    logger->Snap();
}

void FpsLogger::LogFpsAverage(const QString& tag) {
    FpsLogger* logger = Find();
    if (!logger)
        return;
    const double average = logger->_count > 0 ? static_cast<double>(logger->_total) / logger->_count : 0;
    Logger::Info(QString("Fps info for %1:\nAverage: %2\nHighest:%3\nLowest:%4")
                     .arg(tag)
                     .arg(average)
                     .arg(logger->_highest)
                     .arg(logger->_lowest));
    logger->_total = logger->_count = logger->_highest = logger->_lowest = 0;
}
