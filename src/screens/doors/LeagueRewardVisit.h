#pragma once

#include "game/events/LeagueModels.h"
#include "sdk/core/Task.h"

// The reward of a season that has ended, to be collected.
struct LeagueRewardVisit {
    static constexpr bool NeedsData = true;
    struct Result {
        Task<void> Landed; // ends when the chips are in the HUD, or at once if there is nothing to see
    };

    int32_t EventId = -1;
    ELeagueEvent LeagueEvent = ELeagueEvent::NONE;
};
