#pragma once

#include "game/events/LeagueModels.h"
#include "game/messages/MenuItemType.h"

// What tells the leagues apart. Texts are their names.
struct LeagueLook {
    ELeagueEvent LeagueEvent;
    const char* Title;
    const char* Family; // of its emblems
    const char* Rule;   // what brings points
    const char* NotIn;  // why the player has no rank yet
    const char* Way;    // to one
    MenuItemType Mode;  // the card behind it; None for any table, or for no way

    static const LeagueLook* Of(ELeagueEvent kind); // null for what is no league
    QString Emblem(int32_t groupId) const { return LeagueHelpers::Emblem(Family, groupId); }
};
