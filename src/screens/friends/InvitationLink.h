#pragma once

#include "game/Client.h"

// Shares the player's link. Each new player who comes by it brings the player chips.
struct InvitationLink {
    static void Share(const Client& client);
};
