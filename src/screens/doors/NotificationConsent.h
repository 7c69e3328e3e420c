#pragma once

#include "sdk/core/NamedEnum.h"
#include "sdk/core/Single.h"
#include "sdk/core/Task.h"

#include <functional>

NAMED_ENUM(NotificationPermissionStatus, NotDetermined, Authorized, Denied)
NAMED_ENUM(NotificationConsentPopupType, None, FirstTime, DailyBonus)

// Whether the game may send notifications. The platform fills the functions; where no permission is needed, the player
// is not asked.
struct NotificationConsent : Single<NotificationConsent> {
    std::function<NotificationPermissionStatus()> getPermissionStatus = [] {
        return NotificationPermissionStatus::Authorized;
    };
    std::function<Task<bool>()> promptForPermission;

    NotificationConsentPopupType popupType = NotificationConsentPopupType::None; // how the player is asked next
};
