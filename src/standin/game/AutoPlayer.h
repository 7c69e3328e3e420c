#pragma once

#include "game/table/Table.h"

// Plays a hand by the same calls as the views of the client, so it can do nothing that a player could not. Computer
// players use it, and so do whole games in the tests.
class AutoPlayer {
public:
    AutoPlayer(PlayerRack& rack, TileGrid& grid, int32_t indicator)
        : _rack(rack),
          _grid(grid),
          _rules(grid.Rules()),
          _indicator(indicator) {}

    // On the local player's turn, takes the next step: draws, or lays down what is possible and discards.
    static void PlayOn(Table& table);

    // Whether the left neighbour's discard could be laid down in this turn.
    bool WantsFromLeft(const TilePtr& tile) const;

    void LayDown();

    // What is of least use, costs no penalty and does not help the next player, as far as is known what that player
    // collects.
    TilePtr ChooseDiscard(const std::vector<TilePtr>& takenByNext) const;

private:
    SortedHand SortToOpen(const std::vector<TilePtr>& tiles,
                          const TilePtr& leftTile) const; // empty if it is too little
    int32_t UseOf(const Tile& tile) const;

    PlayerRack& _rack;
    TileGrid& _grid;
    const ModeRules& _rules;
    int32_t _indicator;
};
