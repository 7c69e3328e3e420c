#include "game/table/StackPile.h"

void StackPile::Push(const TilePtr& tile) {
    _tiles.push_back(tile);
    _view.OnTilePushedFromRack(tile);
}

void StackPile::Fill(std::vector<TilePtr> tiles) {
    _tiles = std::move(tiles);
    _view.OnFilled(_tiles);
}

bool StackPile::TryToPushToRack() {
    if (_wasPulled || _pushedTile || _tiles.empty() || !_rack->CanDraw())
        return false;
    _pushedTile = _tiles.back();
    _tiles.pop_back();
    _rack->PushTile(_pushedTile, true);
    _view.OnTilePushedToRack(_pushedTile);
    return true;
}

bool StackPile::TryToPullFromRack() {
    if (!_pushedTile || !_rack->TryToPullTile(_pushedTile))
        return false;
    _wasPulled = true;
    _tiles.push_back(std::exchange(_pushedTile, nullptr));
    _view.OnTilePulledFromRack(_tiles.back());
    return true;
}

bool StackPile::TryToPullFromRack(const TilePtr& tile) {
    _pushedTile = tile;
    return TryToPullFromRack();
}

void StackPile::EndTurn() {
    _pushedTile = nullptr;
    _wasPulled = false;
}

void StackPile::Reset() {
    EndTurn();
    _tiles.clear();
    _view.Reset();
}

bool PlayerStackPile::TryToPush(const TilePtr& tile) {
    if (!tile || tile != GetTopTile() || !TryToPushToRack())
        return false;
    _view.OnPullAvailable(tile);
    _referee.OnTileDrawn(DrawFrom::LeftPile);
    return true;
}

bool PlayerStackPile::TryToPull() {
    if (!ApplyServersPull())
        return false;
    _referee.OnTileDrawn(DrawFrom::GiveBack);
    return true;
}

bool PlayerStackPile::TryToPullFromRack(const TilePtr& tile) {
    if (tile && tile == _pushedTile && TryToPull())
        return true;
    _alert.TriggerAlert(_isOnTurn ? InGameNotification::NoPulledTileFromLeft : InGameNotification::NotYourTurn, {});
    return false;
}

void PlayerStackPile::OnPushed(const TilePtr& tile) {
    _pushedTile = tile;
    _view.OnPullAvailable(tile);
}

bool PlayerStackPile::ApplyServersPull() {
    if (!StackPile::TryToPullFromRack())
        return false;
    _view.OnPullNotAvailable();
    return true;
}

void PlayerStackPile::EndTurn() {
    StackPile::EndTurn();
    _view.OnPullNotAvailable();
}
