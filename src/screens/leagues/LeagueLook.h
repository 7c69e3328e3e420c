#pragma once

#include "game/events/LeagueModels.h"
#include "game/messages/MenuItemType.h"

// What the leagues differ in. Texts are given by their keys.
struct LeagueLook {
    ELeagueEvent LeagueEvent;
    const char* Title;
    const char* Family; // of the pictures of its emblems
    const char* Rule;   // what brings points
    const char* NotIn;  // why the player has no rank yet
    const char* Way;    // text of the button that leads to a rank; nullptr without one
    MenuItemType Mode;  // the mode that this button opens; None: any table

    static const LeagueLook* Of(ELeagueEvent kind); // nullptr for an event that is no league
    QString Emblem(int32_t groupId) const { return LeagueHelpers::Emblem(Family, groupId); }
};
