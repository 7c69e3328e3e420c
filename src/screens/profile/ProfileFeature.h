#pragma once

#include "screens/doors/ProfileVisit.h"
#include "screens/profile/ProfileController.h"

// Profiles, and a short message about each new achievement, wherever the player is.
class ProfileFeature {
public:
    explicit ProfileFeature(Client& client);

    static std::vector<PanelRow> Panels() { return {ProfileController::Row()}; }

    Lifetime lifetime;
};
