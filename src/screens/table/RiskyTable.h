#pragma once

#include "game/lobby/GameReports.h"
#include "game/lobby/RiskyMode.h"
#include "screens/table/TableScene.h"
#include "screens/table/rounds/GameStartPopup.h"

// What only tables of Risky and 51 have: bids for the first turn, and a stake that rises.
class RiskyTable {
public:
    RiskyTable(TableScene scene, const RiskyMode& mode);

    const RiskyMode& Mode() const { return _mode; }
    RiskyRoomPtr Room() const { return _scene.client.rooms.CurrentRiskyRoom(); }
    void Describe(WaitingTable& table); // adds the bids to the wait for a game
    int32_t Multiplier() const { return _multiplier; }
    bool MayMoveBalances() const; // false while the player should look at the stake

private:
    Task<bool> Bid(int32_t tickets); // false if the server refuses it
    void OnGameStarted(const GameStartResponse& start);
    void TellFirstPlayer(const GameStartResponse& start);
    void OnMultiplierChanged(int32_t multiplier);
    void OnGameResulted(const GameResultResponse& result);

    void ReportBid(const char* what) const;
    void ReportStart() const;
    void ReportEnd(GameEndState state, int64_t wonChips = 0);
    void Report(AnalyticsEvent event) const; // adds what this table's reports have in common

    TableScene _scene;
    const RiskyMode& _mode;
    int32_t _multiplier = 0;
    int32_t _indicator = 0;
    int32_t _bid = 0;
    bool _hasRisen = false;
    bool _isOpening = false;        // a player lays down a first opening
    std::optional<int64_t> _gameId; // of the running game

public:
    Lifetime lifetime;
};
