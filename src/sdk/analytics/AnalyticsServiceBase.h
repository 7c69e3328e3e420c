#pragma once

#include "sdk/core/ApplicationLifecycle.h"
#include "sdk/core/NamedEnum.h"
#include "sdk/telemetry/TrackServiceBase.h"

#include <QUuid>

#include <map>

// What the player sees while a frame is measured. The numbers go to the maker's services.
NAMED_ENUM(GamePhase, InGame, InMainMenu, InLevelSelection, InLoading, InDialog, InCoreLoop, InAppStartLoading,
           InAppResumeLoading, InStoreDialog, InChatDialog, InTradeDialog, InLeagueDialog, InLeaderboardDialog,
           InMatchmakingDialog, InEndOfGameDialog, InPvPLoop)

// Turns what happens to the application and the player into telemetry: sessions, levels, the time of frames.
class AnalyticsServiceBase {
public:
    virtual ~AnalyticsServiceBase() = default;

    virtual QString SessionId() const = 0;
    virtual void OnAppStarted() = 0;
    virtual void OnAppPaused() = 0;
    virtual void OnAppResumed() = 0;
    virtual void OnAppShutdown() = 0;
    virtual void OnLevelUp(const QString& level) = 0;
    virtual void LogEvent(const TrackRecord& event) = 0;
    virtual void DoTrackFrameTime(GamePhase phase, const QString& userData, double milliseconds) = 0;
};

// Passes on what telemetry can take; the time of frames is only counted.
class AnalyticsRecorder : public AnalyticsServiceBase {
public:
    AnalyticsRecorder() = default;
    AnalyticsRecorder(ApplicationLifecycle& application, TrackServiceBase& track) : _track(&track) {
        application.Started.Subscribe(lifetime, [this] { OnAppStarted(); });
        application.Paused.Subscribe(lifetime, [this](bool isPaused) { isPaused ? OnAppPaused() : OnAppResumed(); });
        application.Stopped.Subscribe(lifetime, [this] { OnAppShutdown(); });
    }

    QString SessionId() const override { return _sessionId; }
    void OnAppStarted() override {
        ++counts["OnAppStarted"];
        if (_track)
            _track->InitializeAppLoadId("OnAppStarted", true);
    }
    void OnAppPaused() override {
        Renew("OnAppPaused");
        if (_track)
            _track->SendImmediately();
    }
    void OnAppResumed() override { Renew("OnAppResumed"); }
    void OnAppShutdown() override { Renew("OnAppShutdown"); }
    void OnLevelUp(const QString& level) override {
        ++counts["OnLevelUp"];
        if (_track)
            _track->Log(TrackLevel{.Level = level.toInt()});
    }
    void LogEvent(const TrackRecord& event) override {
        ++counts[event.EventName];
        if (_track)
            _track->LogEvent(event);
    }
    void DoTrackFrameTime(GamePhase, const QString&, double) override { ++counts["DoTrackFrameTime"]; }

    std::map<QString, int> counts;

private:
    void Renew(const QString& action) {
        ++counts[action];
        if (_track)
            _track->RefreshAppLoadId(action, true);
    }

    TrackServiceBase* _track = nullptr; // none in a test
    QString _sessionId = QUuid::createUuid().toString(QUuid::WithoutBraces);

public:
    Lifetime lifetime;
};
