#pragma once

#include "game/Client.h"
#include "game/foundation/web/BonusRecords.h"
#include "screens/doors/Campaigns.h"

#include <vector>

// What the server has to tell today: a gift, or new terms. The last notice of the list is shown first.
class Notices {
public:
    explicit Notices(Client& client);

private:
    Task<void> Fetch();
    Task<Campaign::Flight> Show();
    Task<bool> ShowOne(SpecialDaysCampaignLogin notice);
    Task<bool> Collect(SpecialDaysCampaignLogin notice);

    Client& _client;
    const Campaign& _campaign;
    std::vector<SpecialDaysCampaignLogin> _notices;
    bool _isFetched = false; // since the login

public:
    Lifetime lifetime;
};
