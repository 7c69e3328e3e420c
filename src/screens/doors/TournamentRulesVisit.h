#pragma once

// How a tournament is played, from its lobby and from its table.
struct TournamentRulesVisit {
    using Result = void;
};
