#pragma once

#include "game/table/StackPile.h"
#include "standin/game/AutoPlayer.h"
#include "standin/game/Round.h"

// Thinks a turn through at a small table of its own, which knows no more than a player in that seat.
class ComputerPlayer : private IReferee {
public:
    explicit ComputerPlayer(const Round& round);

    bool WantsFromLeft() const { return _player.WantsFromLeft(_round.TopOfLeftPile()); }
    std::vector<Envelope> PlayTurn(bool overlooksOpening = false); // after it has drawn

private:
    void OnTileDrawn(DrawFrom) override {}
    void OnStartedOpening() override {}
    void OnTileThrown(const TilePtr& tile, const std::vector<GridCommand>& turn) override;
    void OnInvalidHandOpened(PenaltyReason, const TilePtr&) override {}
    void OnTurnTimeOut() override {}

    const Round& _round;
    TileGrid _grid;
    PlayerRack _rack;
    PlayerStackPile _left;
    StackPile _right;
    AutoPlayer _player;
    std::vector<Envelope> _moves;
};
