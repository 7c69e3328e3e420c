#pragma once

#include "game/Client.h"

// How the player brings friends along: each who comes by his link is worth some chips to him.
struct InvitationLink {
    static void Share(const Client& client);
};
