#pragma once

#include "game/lobby/TournamentRoomDetail.h"

// How a tournament is played; opened from its lobby and from its table.
struct TournamentRulesVisit {
    using Result = void;
    TournamentSelectionType Selection{}; // whose rooms are explained
};
