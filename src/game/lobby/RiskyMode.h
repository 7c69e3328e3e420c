#pragma once

#include "game/lobby/RoomsManager.h"
#include "game/player/analytics/AnalyticsEvent.h"

// Risky and 51: both have rooms of their own and are open only at certain times. This is what tells them apart, beside
// their `ModeRules`.
struct RiskyMode {
    GameType Mode;
    const char* Counter;                // in reports
    std::chrono::seconds StartDuration; // of the countdown to a game, whatever the server says
    const char* Rules;                  // how their texts are called
    const char* StartText;              // shown when the countdown has run out
    const std::vector<RiskyRoom>& (RoomsManager::*Rooms)() const;
    const std::vector<LiveEventController>& (RoomsManager::*Events)() const;

    static const RiskyMode* Of(GameType mode); // nothing for any other

    // Adds what all reports of the mode tell: its event, with an id behind it, and the room. Without an event there are
    // no reports.
    void Track(const RoomsManager& rooms, const RiskyRoom* room, AnalyticsEvent event, const QString& id = "") const;
};
