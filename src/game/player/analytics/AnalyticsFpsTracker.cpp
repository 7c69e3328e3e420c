#include "game/player/analytics/AnalyticsFpsTracker.h"

#include "game/foundation/BuildInfo.h"
#include "game/player/analytics/AnalyticsEvent.h"
#include "sdk/analytics/AnalyticsService.h"

namespace {

constexpr int framesToSkip = 3;

GamePhase ReportedPhase(EGamePhase phase) {
    switch (phase) {
    case EGamePhase::MainMenu:
        return GamePhase::InMainMenu;
    case EGamePhase::Game:
        return GamePhase::InGame;
    case EGamePhase::InLeagueDialog:
        return GamePhase::InLeagueDialog;
    default:
        return GamePhase::InAppStartLoading;
    }
}

} // namespace

AnalyticsFpsTracker::AnalyticsFpsTracker(AnalyticsService& engine, const PerformanceSystem& performance)
    : _engine(engine),
      _performance(performance) {
    FrameClock::Instance().Each(FrameStep::FrameRateTracker, lifetime, [this] { Update(); });
}

void AnalyticsFpsTracker::OnStartInteractive() {
    AnalyticsFpsTracker* tracker = Find();
    if (tracker && !std::exchange(tracker->_isInteractive, true))
        tracker->_phase = EGamePhase::MainMenu;
}

void AnalyticsFpsTracker::SetGamePhase(EGamePhase phase) {
    if (AnalyticsFpsTracker* tracker = Find())
        tracker->_phase = phase;
}

void AnalyticsFpsTracker::Update() {
    const auto length = FrameClock::Instance().FrameTime();
    if (length == 0ms || ++_frames < framesToSkip)
        return;
    _frames = 0;
    const QString userData = EventUnit()
                                 .Add(BuildInfo::BuildNumber())
                                 .Add(_performance.CurrentTierName())
                                 .Add(_performance.ScreenDpi())
                                 .Add(_performance.CurrentDpi());
    _engine.DoTrackFrameTime(ReportedPhase(_phase), userData, static_cast<double>(length.count()));
}
