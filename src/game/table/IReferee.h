#pragma once

#include "game/messages/TurnMessages.h"
#include "game/table/GridCommand.h"

// Hears what the local player does, when it is done already: the game server, or the teacher of a lesson.
struct IReferee {
    virtual ~IReferee() = default;
    virtual void OnTileDrawn(DrawFrom from) = 0;
    virtual void OnStartedOpening() = 0; // the first move of a turn onto the board
    virtual void OnTileThrown(const TilePtr& tile, const std::vector<GridCommand>& turn) = 0;
    virtual void OnInvalidHandOpened(PenaltyReason reason, const TilePtr& tile) = 0;
    virtual void OnTurnTimeOut() = 0;
};
