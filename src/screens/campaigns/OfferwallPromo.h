#pragma once

#include "engine/panels/Panels.h"
#include "game/Client.h"
#include "game/store/TapjoyManager.h"
#include "screens/doors/Campaigns.h"

// Tells the player that the wall of offers pays more at present, and leads there.
class OfferwallPromo {
public:
    explicit OfferwallPromo(Client& client);

    static PanelRow Row();

private:
    PlacementType Placement() const;
    bool MayOpen() const;
    Task<Campaign::Flight> Show();

    Client& _client;
    bool _isSeen = false; // since the login

public:
    Lifetime lifetime;
};
