#pragma once

#include "engine/panels/Panels.h"
#include "game/Client.h"
#include "screens/doors/Campaigns.h"

// A video for chips, once a day, for players who play a lot.
class WatchAndEarn {
public:
    explicit WatchAndEarn(Client& client);

    static PanelRow Row();

private:
    Task<void> Fetch();
    bool IsUnpaid() const;
    bool MayOpen() const;
    void Report();
    Task<Campaign::Flight> Show();
    Task<Campaign::Flight> Collect();

    Client& _client;
    const Campaign& _campaign;
    bool _isAvailable = false;
    bool _isReported = false;   // to `Campaigns`, since the login
    bool _isAnswerLost = false; // the answer to the request for the chips

public:
    Lifetime lifetime;
};
