#include "game/table/PoolPile.h"

void PoolPile::OfferTile() {
    if (_topTile)
        return;
    _topTile = Tile::MakeEmpty();
    _view.OnTopTileUpdated(_topTile);
}

void PoolPile::SetTileCount(int32_t count, bool forceOpenText) {
    _tileCount = count;
    _view.OnTileCountChanged(count, forceOpenText);
}

bool PoolPile::TryToPush(Rack& rack) {
    if (!rack.CanDraw())
        return false;
    const TilePtr tile = std::exchange(_topTile, nullptr);
    rack.PushTile(tile, false);
    _view.OnTilePushedToRack(tile, static_cast<int32_t>(std::ranges::find(_racks, &rack) - _racks.begin()));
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

bool PoolPile::TryToPushTileToRack(const Rack& rack) {
    const auto found = std::ranges::find(_racks, &rack);
    if (found == _racks.end())
        return false;
    OfferTile();
    return TryToPush(**found);
}

void PoolPile::Reset() {
    _topTile = nullptr;
    _tileCount = 0;
    _awaitsEcho = false;
    _view.Reset();
}
