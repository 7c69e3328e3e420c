#pragma once

#include "game/table/IReferee.h"
#include "game/table/Rack.h"
#include "game/table/TableViews.h"

// Where a seat discards. The next one may take the top tile from here, and give it back once in the same turn.
class StackPile {
public:
    explicit StackPile(int32_t index) : _index(index) {}
    virtual ~StackPile() = default;

    int32_t Index() const { return _index; }    // of the seat that discards here
    void SetRack(Rack& rack) { _rack = &rack; } // that draws from here

    TilePtr GetTopTile() const { return _tiles.empty() ? nullptr : _tiles.back(); }
    const std::vector<TilePtr>& GetTiles() const { return _tiles; }

    void Push(const TilePtr& tile) { _tiles.push_back(tile); }
    TilePtr Pull();
    void Fill(std::vector<TilePtr> tiles) { _tiles = std::move(tiles); } // the top one last

    bool TryToPushToRack();
    bool TryToPullFromRack();
    bool TryToPullFromRack(const TilePtr& tile); // the server says that the rack had taken this tile

    void EndTurn();
    void Reset();

protected:
    Rack* _rack = nullptr;
    TilePtr _pushedTile; // taken in this turn

private:
    int32_t _index;
    std::vector<TilePtr> _tiles;
    bool _wasPulled = false;
};

// The pile at the local player's left, from which the player draws.
class PlayerStackPile : public StackPile {
public:
    PlayerStackPile(int32_t index, IReferee& referee, const TableViews& views = {})
        : StackPile(index),
          _alert(TableViews::OrSilent(views.Alert)),
          _referee(referee) {}

    bool TryToPush(const TilePtr& tile);         // takes the top tile
    bool TryToPull();                            // gives it back
    bool TryToPullFromRack(const TilePtr& tile); // the same, by dropping it here

    void OnPushed(const TilePtr& tile) { _pushedTile = tile; } // taken before the game was resumed
    const TilePtr& GetPushedTile() const { return _pushedTile; }
    void SetOnTurn(bool isOnTurn) { _isOnTurn = isOnTurn; }

private:
    INotificationAlert& _alert;
    IReferee& _referee;
    bool _isOnTurn = false;
};
