#pragma once

#include "game/player/CurrentUser.h"
#include "game/player/analytics/AnalyticsEvent.h"
#include "sdk/core/Single.h"
#include "sdk/core/threading/PeriodicJobScheduler.h"
#include "sdk/platform/device/DeviceInfo.h"

class AnalyticsService;
class TrackServiceBase;

// Where every feature reports what the player sees and does:
//
//     Analytics::Track({.Counter = "play_now", .Kingdom = "click", .Genus = Analytics::GetUserInfo()});
//
// Nobody waits for it. In a test without it, these calls do nothing.
class Analytics : public Single<Analytics> {
public:
    Analytics(AnalyticsService& engine, TrackServiceBase& telemetry, const CurrentUser& user, const DeviceInfo& device);

    static void Track(const AnalyticsEvent& event);
    static void OnTosShown();
    static void OnTosAccepted();
    static void OnUserAuthenticated(int64_t xid); // after each login to the game server

    static QString GetUserInfo() { return GetUserInfoEventUnit(); }
    static EventUnit GetUserInfoEventUnit(); // for callers that add more to it
    static QString GetDeviceId() { return Find() ? Instance().deviceId() : QString(); }
    static QString GetSessionId() { return Find() ? Instance().SessionId : QString(); }

    void TrackDevice(const QString& deviceId, const QString& advertisingId, const AnalyticsEvent& event);
    void LogLevel(int32_t level);

    const QString SessionId; // of this run of the game
    std::function<std::optional<int64_t>()> vipPoints = [] { return std::nullopt; };
    std::function<QString()> deviceId = [this] { return _device.DeviceUniqueIdentifier; }; // for the player's login

private:
    void LogPlayer(int64_t xid);
    void LogPing();

    AnalyticsService& _engine;
    TrackServiceBase& _telemetry;
    const CurrentUser& _user;
    const DeviceInfo& _device;
    std::unique_ptr<PeriodicJobScheduler> _pings; // a new login begins anew

public:
    Lifetime lifetime;
};
