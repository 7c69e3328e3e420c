#pragma once

#include "game/Client.h"
#include "sdk/analytics/YarbService.h"
#include "sdk/core/storage/Preferences.h"
#include "sdk/platform/bridge/PluginCallbackBridge.h"
#include "sdk/platform/service/ServiceClient.h"
#include "standin/Standin.h"
#include "support/TrackRecorder.h"

// A player of the stand-in without a window. Several of them fit into one test.
struct TestClientGround {
    TestClientGround(const ServerSettings& servers, const QString& folder)
        : servers(servers),
          preferences(folder.isEmpty() ? "" : folder + "/device.json") {}

    const ServerSettings& servers;
    Preferences preferences;
    DeviceInfo device{preferences, "okey", "1.0.0"};
    WebClient webClient;
    ServiceClient platform{webClient, {.CorvaneAppId = "1", .CorvaneServiceUrl = servers.PlatformUrl}, device.ClientId};
    YarbService experiments{platform, device};
    TrackRecorder telemetry;
    PluginCallbackBridge plugins;
};

struct TestClient {
    explicit TestClient(Standin& standin, const QString& folder = {}) // without one nothing is kept
        : ground(standin.servers, folder),
          client({folder, ground.servers, ground.webClient, ground.device, ground.experiments, ground.platform,
                  ground.preferences, ground.telemetry, ground.plugins, standin.store.Objects(ground.plugins)}) {}

    TestClientGround ground;
    Client client;
};
