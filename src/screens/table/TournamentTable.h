#pragma once

#include "game/lobby/TournamentReports.h"
#include "screens/table/TournamentFaces.h"
#include "screens/table/rounds/GameStartPopup.h"

// What only a tournament's table has: the reward of a stage in place of a stake, losses that are forgiven, and bids for
// the first turn.
class TournamentTable {
public:
    explicit TournamentTable(TableScene scene);

    QString Name() const { return _room ? _room->Name() : ""; }          // for reports
    int64_t Reward() const { return _room ? _room->ActiveReward() : 0; } // for winning this stage
    void Describe(WaitingTable& table);                                  // adds the bids to the wait for a game
    void OnGameResulted(const GameResultData& result) { ReportEnd(EndOf(result)); }

private:
    void Bid(int32_t tickets);
    void OnGameStarted(const TournamentGameStartResponse& start);
    void TellFirstPlayer(const TournamentGameStartResponse& start) const;
    void OnMaintenance(const TournamentMaintenanceResponse& notice);
    GameEndState EndOf(const GameResultData& result) const;
    void ReportEnd(GameEndState state);

    TableScene _scene;
    TournamentFaces _faces;
    const std::optional<TournamentRoomDetail> _room; // as it was when the table opened: a result belongs to the lobby
    int32_t _bid = 0;
    std::optional<int64_t> _gameId; // of the running game

public:
    Lifetime lifetime;
};
