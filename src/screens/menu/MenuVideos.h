#pragma once

#include "game/Client.h"
#include "game/foundation/web/BonusRecords.h"

// The two videos of the menu: one brings chips or tickets, the other a game as a gift.
class MenuVideos {
public:
    explicit MenuVideos(Client& client);

    Task<QString> Offer(); // what the next one brings; empty without videos
    Task<void> Watch();

private:
    Task<void> PlayGift();

    Client& _client;
    RewardedVideoStatusResponse _status;

public:
    Lifetime lifetime;
};
