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
    int _openings = 0; // so far
    int _open = 0;     // which of them is under way; 0 for none

public:
    Lifetime lifetime;
};
