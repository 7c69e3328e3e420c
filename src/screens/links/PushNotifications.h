#pragma once

#include "game/Client.h"
#include "sdk/platform/outside/IPushService.h"

// Tells the push service about the player, and follows the links in its notifications.
class PushNotifications {
public:
    explicit PushNotifications(Client& client);

    void SetLanguage(); // of the player's game

private:
    void SendTags();
    Task<bool> AskForPermission();

    Client& _client;
    IPushService& _service = IPushService::Instance();

public:
    Lifetime lifetime;
};
