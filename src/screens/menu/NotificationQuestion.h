#pragma once

#include "game/Client.h"
#include "screens/doors/Campaigns.h"
#include "screens/doors/NotificationConsent.h"

// Asks whether the game may send notifications: new players when they first see the menu, others when their daily bonus
// is ready, at most once a week.
class NotificationQuestion {
public:
    explicit NotificationQuestion(Client& client);

private:
    bool MayOpen() const;
    Task<Campaign::Flight> Ask();

    Client& _client;
    bool _isAsked = false; // since the login

public:
    Lifetime lifetime;
};
