#pragma once

#include "game/events/LeagueModels.h"

// One running season: the player's rank, all leagues and their rules. Its details must have been loaded.
struct LeagueVisit {
    using Result = void;
    static constexpr bool NeedsData = true;

    int32_t EventId = -1;
    ELeagueEvent LeagueEvent = ELeagueEvent::NONE;
    ELeagueDirectory From = ELeagueDirectory::Lobby;
};
