#pragma once

#include "game/foundation/web/LoginRecords.h"
#include "game/messages/LoginMessages.h"
#include "game/player/FirstLoads.h"
#include "sdk/core/Event.h"
#include "sdk/core/Task.h"

// What a login and its end mean to the rest of the game. Code that keeps something of a player listens here by itself.
class LoginEvents {
public:
    Event<WebLoginResponse> webLoggedIn; // also one that was refused
    Event<LoginResponse> loggedIn;

    // The player has logged out, or another one is about to log in. A lost connection and a failed login are neither:
    // what belongs to the player outlives a bad line.
    Event<> loggedOut;

    Event<bool> paused; // the game goes to the background, and comes back

    FirstLoads firstLoads;
};
