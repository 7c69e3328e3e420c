#pragma once

#include "screens/doors/Foyer.h"
#include "screens/doors/InvitationPopup.h"
#include "screens/doors/JoinRequestPopup.h"
#include "screens/doors/ModeCard.h"
#include "screens/doors/NotificationConsent.h"
#include "screens/doors/PasswordPopup.h"
#include "screens/doors/PurchaseDoor.h"
#include "screens/doors/RiskyRulesPopup.h"

// The ways between the rooms.
class DoorsFeature {
public:
    explicit DoorsFeature(Client& client)
        : _tables(client),
          _foyer(client),
          _purchases(client),
          _notificationConsent(client) {}

    static std::vector<PanelRow> Panels() {
        return {InvitationPopup::Row(), PasswordPopup::Row(), JoinRequestPopup::Row(), RiskyRulesPopup::Row()};
    }

private:
    TableDoor _tables;
    Foyer _foyer;
    PurchaseDoor _purchases;
    ModeCards _modes;
    NotificationConsent _notificationConsent;
};
