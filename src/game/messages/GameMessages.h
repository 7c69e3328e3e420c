#pragma once

#include "game/messages/TableRecords.h"
#include "game/messages/TurnMessages.h"

// What the player on turn has drawn, when a game is resumed.
NAMED_ENUM(DrawType, None, Drawn, FromLeft, FromPool)

// How a player has opened.
NAMED_ENUM(OpenType, None, Runs, Pairs)

struct PlayerScore {
    int32_t Score = 0;
    int32_t Penalty = 0;

    FIELDS(Score, Penalty)
};

// Who won the right to begin, and for how many tickets.
struct GameStartBid {
    int64_t UserId = 0; // 0 for nobody
    int32_t Ticket = 0;

    FIELDS(UserId, Ticket)
};

// A round begins, or a running one is resumed: then `Penalties` is there, if only empty. Lists by seat may be shorter
// than the table.
struct GameStart : GameResponse {
    QString Turn;
    std::vector<int32_t> TileIds; // this player's own
    int64_t GameId = 0;
    int32_t Indicator = 0;
    float TurnTime = 0; // what is left of it on a resume
    int32_t Round = 0;  // from 1
    std::vector<Line> Lines;
    int32_t PoolPileTopTileId = 0;
    int32_t PoolPileCount = 0;
    std::vector<int32_t> OpenNumbers; // by seat; -1 for none
    std::vector<int32_t> TileCounts;
    std::optional<std::vector<int32_t>> Penalties; // by seat; -1 for none
    std::vector<std::vector<PlayerScore>> Scores;  // by round and seat
    int32_t OpenLimitForRunGrid = 0;
    int32_t OpenLimitForPairGrid = 0;
    std::vector<std::vector<int32_t>> ThrownTilesIds; // by seat; the lowest tile first
    ::OpenType OpenType{};
    ::DrawType DrawType{};
    int32_t DrawnTileId = -1;
    bool HasOpened = false; // laid tiles down in the running turn
    float TotalTurnTime = 0;

    bool IsReconnect() const { return Penalties.has_value(); }

    FIELDS_AFTER(GameResponse, Turn, TileIds, GameId, Indicator, TurnTime, Round, Lines, PoolPileTopTileId,
                 PoolPileCount, OpenNumbers, TileCounts, Penalties, Scores, OpenLimitForRunGrid, OpenLimitForPairGrid,
                 ThrownTilesIds, OpenType, DrawType, DrawnTileId, HasOpened, TotalTurnTime)
};

struct GameStartResponse : GameStart {
    static constexpr int32_t Code = 4000;

    int32_t Multiplier = 0;
    std::optional<GameStartBid> FirstPlayer;
    int32_t TurnCount = 0; // 1 in the round's first turn

    FIELDS_AFTER(GameStart, Multiplier, FirstPlayer, TurnCount)
};

struct RoundOverResponse : GameResponse {
    static constexpr int32_t Code = 4016;

    QString FinisherId;
    std::vector<PlayerScore> PlayerScores;

    FIELDS_AFTER(GameResponse, FinisherId, PlayerScores)
};

struct GameResultPlayer {
    QString UserId;
    QString Name;
    int64_t Chips = 0;
    int64_t Tickets = 0;
    int32_t Level = 0;
    bool IsWinner = false;
    int64_t WonChips = 0;
    int32_t WonExperience = 0;
    int32_t Score = 0;
    int32_t Multiplier = 0;

    FIELDS(UserId, Name, Chips, Tickets, Level, IsWinner, WonChips, WonExperience, Score, Multiplier)
};

struct GameResultResponse : GameResponse {
    static constexpr int32_t Code = 4017;

    int32_t GameBreakTime = 0; // seconds
    std::vector<GameResultPlayer> Players;

    FIELDS_AFTER(GameResponse, GameBreakTime, Players)
};

// A computer player takes the seat of somebody who left.
struct AiJoinTableResponse : GameResponse {
    static constexpr int32_t Code = 4200;

    QString UserId;
    int32_t Position = 0;

    FIELDS_AFTER(GameResponse, UserId, Position)
};
