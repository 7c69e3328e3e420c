#pragma once

#include "game/Client.h"
#include "screens/doors/ModeCard.h"

// The cards of the modes whose lobbies are still to be built: they seat the player at once.
class ModesAtOnce {
public:
    explicit ModesAtOnce(Client& client);

private:
    void AddTimed(ModeCard card, std::function<const std::vector<LiveEventController>&()> times,
                  int32_t RiskyInfo::* level);

    Client& _client;
    RiskyInfo _riskyInfo;

public:
    Lifetime lifetime;
};
