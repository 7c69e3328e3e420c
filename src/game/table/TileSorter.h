#pragma once

#include "game/table/Tile.h"

#include <vector>

struct SortedHand {
    std::vector<std::vector<TilePtr>> Sets;
    std::vector<TilePtr> Rest;
};

// Finds the best there is in a hand.
struct TileSorter {
    // Runs and groups that are worth most; among equals those that leave the fewest tiles, then the cheapest ones. Who
    // is about to discard must keep a tile for it, and leaving just that one wins over any score.
    static SortedHand SortSeries(const std::vector<TilePtr>& tiles, int32_t indicator, bool isDiscarding);

    static SortedHand SortPairs(const std::vector<TilePtr>& tiles, int32_t indicator);
};
