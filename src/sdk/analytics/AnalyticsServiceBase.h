#pragma once

#include "sdk/core/ApplicationLifecycle.h"
#include "sdk/core/NamedEnum.h"
#include "sdk/core/json/JsonValue.h"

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
    virtual void LogEvent(const QString& name, const JsonObject& data) = 0;
    virtual void DoTrackFrameTime(GamePhase phase, const QString& userData, double milliseconds) = 0;
};

// Counts what it is told and sends nothing.
class AnalyticsRecorder : public AnalyticsServiceBase {
public:
    AnalyticsRecorder() = default;
    explicit AnalyticsRecorder(ApplicationLifecycle& application) {
        application.Started.Subscribe(lifetime, [this] { OnAppStarted(); });
        application.Paused.Subscribe(lifetime, [this](bool isPaused) { isPaused ? OnAppPaused() : OnAppResumed(); });
        application.Stopped.Subscribe(lifetime, [this] { OnAppShutdown(); });
    }

    QString SessionId() const override { return _sessionId; }
    void OnAppStarted() override { ++counts["OnAppStarted"]; }
    void OnAppPaused() override { ++counts["OnAppPaused"]; }
    void OnAppResumed() override { ++counts["OnAppResumed"]; }
    void OnAppShutdown() override { ++counts["OnAppShutdown"]; }
    void OnLevelUp(const QString&) override { ++counts["OnLevelUp"]; }
    void LogEvent(const QString& name, const JsonObject&) override { ++counts[name]; }
    void DoTrackFrameTime(GamePhase, const QString&, double) override { ++counts["DoTrackFrameTime"]; }

    std::map<QString, int> counts;

private:
    QString _sessionId = QUuid::createUuid().toString(QUuid::WithoutBraces);

public:
    Lifetime lifetime;
};
