#pragma once

#include "game/lobby/TournamentReports.h"
#include "screens/table/TournamentFaces.h"
#include "screens/table/rounds/GameStartPopup.h"

// What a tournament's table has beside the others: a stage whose reward is played for, losses that are forgiven, and a
// first turn for which one bids.
class TournamentTable {
public:
    explicit TournamentTable(TableScene scene);

    QString Name() const { return _room ? _room->Name() : ""; }          // in reports
    int64_t Reward() const { return _room ? _room->ActiveReward() : 0; } // of the stage; nobody stakes anything
    void Describe(WaitingTable& table);                                  // before a game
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
    std::optional<int64_t> _gameId; // of the one that is played

public:
    Lifetime lifetime;
};
