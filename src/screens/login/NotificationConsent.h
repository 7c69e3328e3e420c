#pragma once

#include "game/player/LoginService.h"
#include "sdk/core/Task.h"

#include <functional>

NAMED_ENUM(NotificationPermissionStatus, NotDetermined, Authorized, Denied)
NAMED_ENUM(NotificationConsentPopupType, FirstTime = 1, DailyBonus)

// Asks whether the game may call the player back: a new one in his first menu, and the others when their daily bonus is
// ready, at most once a week.
class NotificationConsent {
public:
    NotificationConsent(Prefs& prefs, const CurrentUser& user, const LoginService& login)
        : _prefs(prefs),
          _user(user),
          _login(login) {}

    // Filled by the platform; where everybody may notify, nobody is asked.
    std::function<NotificationPermissionStatus()> getPermissionStatus = [] {
        return NotificationPermissionStatus::Authorized;
    };
    std::function<Task<bool>()> promptForPermission;

    Task<void> Offer(NotificationConsentPopupType type); // if it is time

private:
    bool CanOpen();

    Prefs& _prefs;
    const CurrentUser& _user;
    const LoginService& _login;
    bool _popupShown = false; // in this run of the game

public:
    Lifetime lifetime;
};
