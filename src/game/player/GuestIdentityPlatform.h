#pragma once

#include "game/foundation/web/LoginRecords.h"
#include "game/foundation/web/WebService.h"
#include "game/player/CurrentUser.h"
#include "game/player/DeviceIdManager.h"

#include <functional>

// Shows the player the questions of `GuestIdentityPlatform`.
class IGuestIdentityPopupHandler {
public:
    virtual ~IGuestIdentityPopupHandler() = default;

    virtual Task<bool> ShowLinkIdentityPopup() = 0;
    virtual Task<QString> ShowAccountSelectionPopup(ExistingGuestUser remoteUser) = 0; // the chosen one's device id
    virtual Task<void> ShowAccountNotSaved() = 0;
};

// Ties a guest to an identity at the platform's games service, so that the chips can be found again on another device.
// The guest is asked once; after a refusal, or when the sign-in has failed too often, not before half a month has
// passed.
class GuestIdentityPlatform {
public:
    GuestIdentityPlatform(WebService& web, Prefs& prefs, DeviceIdManager& deviceIds, const CurrentUser& user)
        : _web(web),
          _prefs(prefs),
          _deviceIds(deviceIds),
          _user(user) {}

    std::function<Task<QString>()> signIn;         // the player's id there, or nothing; none where there is no service
    IGuestIdentityPopupHandler* handler = nullptr; // the login screen, while it lives

    Task<bool> Link(); // true if the player goes on as another guest, and has to log in again

private:
    bool CheckRefusedRegistration() const;
    void SaveCancelDate();
    void HandleLoginError();
    Task<bool> SaveDevice(QString playerId, QString deviceId);

    WebService& _web;
    Prefs& _prefs;
    DeviceIdManager& _deviceIds;
    const CurrentUser& _user;

public:
    Lifetime lifetime;
};
