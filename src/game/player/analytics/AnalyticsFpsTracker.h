#pragma once

#include "game/foundation/performance/PerformanceSystem.h"
#include "sdk/core/FrameClock.h"
#include "sdk/core/Single.h"

class AnalyticsService;

NAMED_ENUM(EGamePhase, None, MainMenu, Game, InLeagueDialog)

// Reports how long a frame takes, one in three, and what the player sees at that time.
class AnalyticsFpsTracker : public Single<AnalyticsFpsTracker> {
public:
    AnalyticsFpsTracker(AnalyticsService& engine, const PerformanceSystem& performance);

    static void OnStartInteractive(); // the first login has ended; later calls do nothing
    static void SetGamePhase(EGamePhase phase);

private:
    void Update();

    AnalyticsService& _engine;
    const PerformanceSystem& _performance;
    EGamePhase _phase = EGamePhase::None;
    bool _isInteractive = false;
    int _frames = 0;

public:
    Lifetime lifetime;
};
