#pragma once

#include "screens/doors/Campaigns.h"
#include "screens/doors/Foyer.h"
#include "screens/doors/FriendsTableDoor.h"
#include "screens/doors/InvitationPopup.h"
#include "screens/doors/JoinRequestPopup.h"
#include "screens/doors/Leisure.h"
#include "screens/doors/Links.h"
#include "screens/doors/ModeCard.h"
#include "screens/doors/NotificationConsent.h"
#include "screens/doors/PasswordPopup.h"
#include "screens/doors/PurchaseDoor.h"
#include "screens/doors/ReminderFacts.h"
#include "screens/doors/RiskyRulesPopup.h"
#include "screens/doors/VideoDoor.h"

// The ways between the screens of different modules.
class DoorsFeature {
public:
    explicit DoorsFeature(Client& client)
        : _tables(client),
          _leisure(client),
          _campaigns(client, client.game),
          _foyer(client),
          _purchases(client),
          _friendsTables(client),
          _links(client) {}

    static std::vector<PanelRow> Panels() {
        return {InvitationPopup::Row(), PasswordPopup::Row(), JoinRequestPopup::Row(), RiskyRulesPopup::Row()};
    }

private:
    TableDoor _tables;
    Leisure _leisure;
    Campaigns _campaigns;
    Foyer _foyer;
    PurchaseDoor _purchases;
    FriendsTableDoor _friendsTables;
    ModeCards _modes;
    Links _links;
    VideoDoor _videos;
    ReminderFacts _reminderFacts;
    NotificationConsent _notificationConsent;
};
