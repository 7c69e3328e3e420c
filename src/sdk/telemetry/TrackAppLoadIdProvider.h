#pragma once

#include "sdk/core/storage/Preferences.h"
#include "sdk/platform/device/DeviceInfo.h"
#include "sdk/platform/service/ServiceClientBase.h"
#include "sdk/telemetry/TrackServiceBase.h"

struct TelvoLoadAction;

// The id of each start of the game, and of each time after a pause: what was reported under one belongs together. A
// start is announced with all that is known of the device.
class TrackAppLoadIdProvider {
public:
    TrackAppLoadIdProvider(Preferences& preferences, ServiceClientBase& client, const DeviceInfo& device,
                           const QString& appVersion, bool isForServer = false);

    // The first of these to be called begins the load, and reports it to the service meanwhile.
    int64_t CurrentAppLoadId(TrackServiceBase& track);
    int64_t ColdAppLoadId(TrackServiceBase& track);
    void InitializeAppLoadId(TrackServiceBase& track, const QString& action, bool isOfAnalytics);
    void RefreshAppLoadId(TrackServiceBase& track, const QString& action, bool isOfAnalytics);

    Event<int64_t> AppLoadIdInitialized;
    Event<int64_t> AppLoadIdRefreshed;

    static int64_t NewId(bool isForServer = false); // below 0, and odd but for a server
    static int64_t ServerLoadId(int64_t id);        // by which the platform knows it

private:
    void Describe(TrackServiceBase& track, const TelvoLoadAction& action, int64_t lastColdId) const;
    void DescribeHardware(TrackServiceBase& track) const;
    void DescribeControllers(TrackServiceBase& track) const;

    Preferences& _preferences;
    ServiceClientBase& _client;
    const DeviceInfo& _device;
    const QString _appVersion;
    const bool _isForServer;
    std::optional<int64_t> _current;
    std::optional<int64_t> _cold;
    int64_t _refreshes = 0;
};
