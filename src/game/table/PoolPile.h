#pragma once

#include "game/table/IReferee.h"
#include "game/table/PlayerRack.h"

// The face-down pile. Nobody knows what lies on top: it offers an empty tile, and the server names it to who drew it.
class PoolPile {
public:
    PoolPile(IPoolPileView& view, IReferee& referee) : _view(view), _referee(referee) {}

    void AddRack(Rack& rack) { _racks.push_back(&rack); } // the one at the bottom first, then in turn
    void SetPlayerRack(PlayerRack& rack) { _playerRack = &rack; }

    const TilePtr& GetTopTile() const { return _topTile; }
    int32_t GetTileCount() const { return _tileCount; }

    void OfferTile();
    void SetTileCount(int32_t count, bool forceOpenText);

    bool TryToPushTileToPlayerRack(const TilePtr& tile); // the local player draws
    void TriggerAlertIfAny();                            // says why he may not
    bool TryToPushTileToRack(const Rack& rack);          // the server says that this one has drawn

    // Whether the server only repeats what the local player did.
    bool TakeEcho() { return std::exchange(_awaitsEcho, false); }

    void Reset();

private:
    bool TryToPush(Rack& rack);

    IPoolPileView& _view;
    IReferee& _referee;
    std::vector<Rack*> _racks;
    PlayerRack* _playerRack = nullptr;
    TilePtr _topTile;
    int32_t _tileCount = 0;
    bool _awaitsEcho = false;
};
