#pragma once

#include "game/Client.h"
#include "game/store/TapjoyManager.h"
#include "sdk/ads/MoskManager.h"

// The wall of offers. It knows for whom they are made: he is told it after each web login and before each opening, and
// without him it stays closed.
class Offerwall {
public:
    Offerwall(Client& client, AdsPlatform& platform, const ConsentManager& consent);

private:
    Task<OfferwallEnd> Show(PlacementType placement, std::function<void()> onShown);
    Task<bool> Prepare(QString placement);
    Task<bool> Connect();
    Task<bool> Ask(QString method, QString argument, QString good, QString bad);

    Client& _client;
    AdsPlatform& _platform;
    const ConsentManager& _consent;
    bool _isOpen = false;

public:
    Lifetime lifetime;
};
