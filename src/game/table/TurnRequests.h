#pragma once

#include "game/messages/Envelope.h"
#include "game/table/PlayerRack.h"

// What the server is told of a turn, in the order in which it can follow: opened sets and joins, the cuts of sets that
// have grown too long, the discard.
struct TurnRequests {
    static std::vector<Envelope> Of(const PlayerRack& rack, const TileGrid& grid, const TilePtr& thrownTile);
};
