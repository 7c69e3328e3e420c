#pragma once

#include "game/Client.h"
#include "sdk/platform/outside/IPushService.h"

// Keeps the maker's push service up to date about the player, and follows the links that it brings.
class PushNotifications {
public:
    explicit PushNotifications(Client& client);

    void SetLanguage(); // the player's

private:
    void SendTags();
    Task<bool> AskForPermission();

    Client& _client;
    IPushService& _service = IPushService::Instance();

public:
    Lifetime lifetime;
};
