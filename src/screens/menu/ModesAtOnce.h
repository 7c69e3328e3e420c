#pragma once

#include "game/Client.h"
#include "screens/doors/ModeCard.h"

// The cards of the modes whose lobbies are still to be built: they seat the player at once.
class ModesAtOnce {
public:
    explicit ModesAtOnce(Client& client);
};
