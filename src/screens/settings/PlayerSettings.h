#pragma once

#include "game/Client.h"
#include "game/messages/User.h"

// What the player has set up. Sound, music, vibration and language count at once and are kept where they are used; the
// rest is held here until it is saved.
class PlayerSettings {
public:
    explicit PlayerSettings(Client& client);

    void Save();

    UserConfig config;

private:
    Client& _client;

public:
    Lifetime lifetime;
};
