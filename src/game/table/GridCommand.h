#pragma once

#include "game/table/TileSet.h"

#include <variant>

// A move of the running turn onto the board. All of them can be taken back until the discard.
struct OpenTileSetCommand {
    TileSetPtr Set; // lies on the board, so it grows with what is joined to it
    int32_t GridListIndex = 0;
};

struct JoinTileCommand {
    TilePtr Tile;
    GridIndex Cell;
    TilePtr ReplacementTile; // the okey that came into the hand
};

using GridCommand = std::variant<OpenTileSetCommand, JoinTileCommand>;
