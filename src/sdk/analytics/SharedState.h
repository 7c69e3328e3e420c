#pragma once

#include "sdk/analytics/AnalyticsSettings.h"
#include "sdk/analytics/GamePhase.h"
#include "sdk/analytics/LogServiceAdapter.h"
#include "sdk/core/storage/Preferences.h"
#include "sdk/platform/device/DeviceInfo.h"
#include "sdk/telemetry/TrackServiceBase.h"

// What the parts of the analytics engine have in common.
struct SharedState {
    SharedState(AnalyticsSettings settings, TrackServiceBase& track, ::Preferences& preferences,
                const DeviceInfo& device, LogServiceAdapter* log = nullptr);

    // The time in milliseconds since 1970: that of the device when this was made, and what has gone by since then. A
    // clock that somebody sets meanwhile makes nothing longer or shorter.
    int64_t Now() const;

    // What is kept on the device for the next run. Times are kept in whole seconds.
    QString KeyOf(const char* name) const;
    int64_t Stored(const char* name) const;
    void Store(const char* name, int64_t milliseconds);

    bool CheckStarted(const char* operation) const;
    QString PhaseText(GamePhase phase, const QString& userData) const; // "InMainMenu-…"
    QString CurrentPhaseText() const { return PhaseText(CurrentGamePhase, CurrentUserData); }

    // A measurement for the log service: "performance" with its category and what the device is.
    PerformanceMetric Measurement(const char* kind, const QString& category, const QString& phase,
                                  const JsonObject& values) const;

    const AnalyticsSettings Settings;
    TrackServiceBase& Track;
    ::Preferences& Preferences;
    const DeviceInfo& Device;
    LogServiceAdapter* const Log; // null for telemetry alone

    QString SessionId; // null while none runs
    bool IsOffline = false;
    bool HasStarted = false;
    GamePhase CurrentGamePhase = GamePhase::InGame;
    QString CurrentUserData = "";

private:
    const int64_t _begin;
    const std::chrono::milliseconds _clockAtBegin;
};
