#pragma once

#include "game/Client.h"
#include "sdk/analytics/YarbService.h"
#include "sdk/core/storage/Preferences.h"
#include "sdk/platform/service/ServiceClient.h"
#include "standin/Standin.h"

// A player of the stand-in without a window. Several of them fit into one test.
struct TestClientGround {
    explicit TestClientGround(const ServerSettings& servers) : servers(servers) {}

    const ServerSettings& servers;
    Preferences preferences;
    DeviceInfo device{preferences, "okey", "1.0.0"};
    WebClient webClient;
    ServiceClient platform{webClient, {.CorvaneAppId = "1", .CorvaneServiceUrl = servers.PlatformUrl}, device.ClientId};
    YarbService experiments{platform, device};
};

struct TestClient {
    explicit TestClient(const Standin& standin)
        : ground(standin.servers),
          client({"", ground.servers, ground.webClient, ground.device, ground.experiments, ground.platform}) {}

    TestClientGround ground;
    Client client;
};
