#pragma once

#include "game/messages/TournamentMessages.h"

NAMED_ENUM(PlayerGameResult, Draw, Winner, Loser)

// The end of a game in the order in which it is shown: winners first, the lower score before the higher one, and the
// partners of a team side by side.
class GameResultData {
public:
    struct Row : GameResultPlayer {
        bool IsTournamentGame = false;

        // Replacements of players who left are not counted among them in results.
        bool IsAIPlayer() const;
        bool IsGuestUser() const { return UserId.toLongLong() < 1; }
    };

    GameResultData(const GameResultResponse& result, bool isTeamGame);
    GameResultData(const TournamentGameResultResponse& result, bool isTeamGame);

    const std::vector<Row>& SortedPlayers() const { return _players; }
    bool IsDrawGame() const;
    PlayerGameResult GetPlayerGameResult(size_t index) const;
    int32_t GetScore(size_t index) const; // in a team game that of the first or the second team

private:
    void Sort();
    int32_t SumUp(size_t begin, size_t end) const;

    std::vector<Row> _players;
    bool _isTeamGame;
};
