#pragma once

#include "game/table/IReferee.h"
#include "game/table/PlayerRack.h"

// The face-down pile. Nobody knows what lies on top: it offers an empty tile, and the server names it to who drew it.
class PoolPile {
public:
    explicit PoolPile(IReferee& referee) : _referee(referee) {}

    void SetPlayerRack(PlayerRack& rack) { _playerRack = &rack; }

    const TilePtr& GetTopTile() const { return _topTile; }
    int32_t GetTileCount() const { return _tileCount; }
    bool MustShowTileCount() const { return _mustShowTileCount; } // to one who has come back, even of a full pile

    void OfferTile();
    void SetTileCount(int32_t count, bool mustBeShown = false) {
        _tileCount = count;
        _mustShowTileCount = mustBeShown;
    }

    bool TryToPushTileToPlayerRack(const TilePtr& tile); // the local player draws
    void TriggerAlertIfAny();                            // says why he may not
    bool TryToPushTileToRack(Rack& rack);                // the server says that this one has drawn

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
