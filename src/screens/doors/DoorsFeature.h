#pragma once

#include "screens/doors/Foyer.h"
#include "screens/doors/NotificationConsent.h"

// The ways between the rooms.
class DoorsFeature {
public:
    explicit DoorsFeature(Client& client) : _tables(client), _foyer(client), _notificationConsent(client) {}

    static std::vector<PanelRow> Panels() { return {}; }

private:
    TableDoor _tables;
    Foyer _foyer;
    NotificationConsent _notificationConsent;
};
