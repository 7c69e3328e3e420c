#include "game/table/PoolPile.h"

void PoolPile::OfferTile() {
    if (!_topTile)
        _topTile = Tile::MakeEmpty();
}

bool PoolPile::TryToPush(Rack& rack) {
    if (!rack.CanDraw())
        return false;
    rack.PushTile(std::exchange(_topTile, nullptr), false);
    return true;
}

bool PoolPile::TryToPushTileToPlayerRack(const TilePtr& tile) {
    if (!_playerRack || !tile || tile != _topTile || !TryToPush(*_playerRack))
        return false;
    _awaitsEcho = true;
    _playerRack->PlayerView().FreezeInteraction(); // until the server has named the tile
    _referee.OnTileDrawn(DrawFrom::Pool);
    return true;
}

void PoolPile::TriggerAlertIfAny() {
    if (_playerRack)
        _playerRack->CanDraw();
}

bool PoolPile::TryToPushTileToRack(Rack& rack) {
    OfferTile();
    return TryToPush(rack);
}

void PoolPile::Reset() {
    _topTile = nullptr;
    SetTileCount(0);
    _awaitsEcho = false;
}
