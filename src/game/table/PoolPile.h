#pragma once

#include "game/table/IReferee.h"
#include "game/table/PlayerRack.h"

// The face-down pile. It offers an empty tile, because only the player who draws is told what lies on top.
class PoolPile {
public:
    explicit PoolPile(IReferee& referee) : _referee(referee) {}

    void SetPlayerRack(PlayerRack& rack) { _playerRack = &rack; }

    const TilePtr& GetTopTile() const { return _topTile; }
    int32_t GetTileCount() const { return _tileCount; }
    bool MustShowTileCount() const { return _mustShowTileCount; } // to a player who has come back, even for a full pile

    void OfferTile();
    void SetTileCount(int32_t count, bool mustBeShown = false) {
        _tileCount = count;
        _mustShowTileCount = mustBeShown;
    }

    bool TryToPushTileToPlayerRack(const TilePtr& tile); // the local player draws
    void TriggerAlertIfAny();                            // says why the player may not draw
    bool TryToPushTileToRack(Rack& rack);                // the server says that this rack has drawn

    // Whether the server only repeats what the local player did.
    bool TakeEcho() { return std::exchange(_awaitsEcho, false); }

    void Reset();

private:
    bool TryToPush(Rack& rack);

    IReferee& _referee;
    PlayerRack* _playerRack = nullptr;
    TilePtr _topTile;
    int32_t _tileCount = 0;
    bool _mustShowTileCount = false;
    bool _awaitsEcho = false;
};
