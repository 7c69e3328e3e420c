#pragma once

#include "game/Client.h"
#include "sdk/core/NamedEnum.h"
#include "sdk/core/Single.h"
#include "sdk/core/Task.h"

#include <functional>

NAMED_ENUM(NotificationPermissionStatus, NotDetermined, Authorized, Denied)
NAMED_ENUM(NotificationConsentPopupType, FirstTime = 1, DailyBonus)

// Asks whether the game may call the player back: a new one in his first menu, and the others when their daily bonus is
// ready, at most once a week.
class NotificationConsent : public Single<NotificationConsent> {
public:
    explicit NotificationConsent(Client& client) : _client(client) {}

    // Filled by the platform; where everybody may notify, nobody is asked.
    std::function<NotificationPermissionStatus()> getPermissionStatus = [] {
        return NotificationPermissionStatus::Authorized;
    };
    std::function<Task<bool>()> promptForPermission;

    bool popupShown = false; // in this run of the game

    Task<void> Offer(NotificationConsentPopupType type); // if it is time

private:
    bool CanOpen();

    Client& _client;

public:
    Lifetime lifetime;
};
