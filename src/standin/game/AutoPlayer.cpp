#include "standin/game/AutoPlayer.h"

#include <algorithm>

namespace {

bool HoldsTile(const std::vector<TilePtr>& tiles, const TilePtr& tile) {
    return std::ranges::find(tiles, tile) != tiles.end();
}

} // namespace

void AutoPlayer::PlayOn(Table& table) {
    PlayerRack* rack = table.GetPlayerRack();
    if (!rack || !rack->IsOnTurn() || rack->GetTileWithId(Tile::EmptyTileId))
        return;
    if (rack->GetRackList().Count() == 0) // the player has laid down the last one, too, and none is left to throw
        return rack->RecallAll();
    AutoPlayer player(*rack, table.GetGrid(), table.GetIndicator());
    if (!rack->MayDraw()) {
        player.LayDown();
        rack->TryToPushTileToStackPile(player.ChooseDiscard({}));
        return;
    }
    const TilePtr left = table.GetPlayerStack()->GetTopTile();
    if (!player.WantsFromLeft(left) || !table.GetPlayerStack()->TryToPush(left))
        table.GetPool().TryToPushTileToPlayerRack(table.GetPool().GetTopTile());
}

// For a player who has not opened yet.
SortedHand AutoPlayer::SortToOpen(const std::vector<TilePtr>& tiles, const TilePtr& leftTile) const {
    SortedHand runs = TileSorter::SortSeries(tiles, _indicator, true);
    int32_t score = 0;
    int32_t scoreWithoutLeftTile = 0;
    for (const auto& set : runs.Sets) {
        const int32_t worth = TileSet(set, _indicator, _rules.BasePenalty).TotalScore();
        score += worth;
        scoreWithoutLeftTile += HoldsTile(set, leftTile) ? 0 : worth;
    }
    const bool needsLeftTile = _rules.OpensWithoutLeftTile && leftTile && scoreWithoutLeftTile <= _rules.MinRunScore;
    if ((score > _grid.GetMinScoreToOpen(TileGrid::RunList) && !needsLeftTile) || runs.Rest.size() == 1)
        return runs;
    if (_rules.HasPairs) {
        SortedHand pairs = TileSorter::SortPairs(tiles, _indicator);
        if (std::ssize(pairs.Sets) > _grid.GetMinScoreToOpen(TileGrid::PairList) && !pairs.Rest.empty())
            return pairs;
    }
    return {};
}

bool AutoPlayer::WantsFromLeft(const TilePtr& tile) const {
    if (!tile)
        return false;
    auto tiles = _rack.GetRackList().GetTiles();
    tiles.push_back(tile);
    const auto isUsedIn = [&](const SortedHand& hand) {
        return std::ranges::any_of(hand.Sets, [&](const auto& set) { return HoldsTile(set, tile); });
    };
    if (_rack.GetOpenType() == OpenType::None)
        return isUsedIn(SortToOpen(tiles, tile));
    if (!_grid.GetTileJoinableShowIndices(*tile).empty())
        return true;
    return _rack.GetOpenType() == OpenType::Runs && isUsedIn(TileSorter::SortSeries(tiles, _indicator, true));
}

void AutoPlayer::LayDown() {
    const bool isOpening = _rack.GetOpenType() == OpenType::None;
    bool isByPairs = _rack.GetOpenType() == OpenType::Pairs;
    if (isOpening) {
        const SortedHand hand = SortToOpen(_rack.GetRackList().GetTiles(), _rack.GetPulledTileFromLeft());
        if (hand.Sets.empty())
            return;
        isByPairs = hand.Sets.front().size() == 2;
    }
    if (isByPairs) {
        _rack.PairSort();
        for (const TileSetPtr& set : std::vector(_rack.GetSets())) {
            if (set->IsPair() && _rack.GetRackList().Count() > 2)
                _rack.TryToOpenSet(set);
        }
    } else {
        _rack.SmartSort();
        for (const TileSetPtr& set : std::vector(_rack.GetSets())) {
            if (set->IsRunOrGroup() && _rack.GetRackList().Count() > set->Count())
                _rack.TryToOpenSet(set);
        }
    }
    const TilePtr left = _rack.GetPulledTileFromLeft(); // the taken tile has to go, even if it is an okey
    if (left && _rack.GetRackList().Find(left)) {
        const auto cells = _grid.GetTileJoinableShowIndices(*left);
        std::ranges::any_of(cells, [&](GridIndex cell) { return _rack.TryToJoinTileAt(left, cell); });
    }
    int32_t before = 0;
    while (_rack.GetRackList().Count() > 1 && before != _rack.GetRackList().Count()) {
        before = _rack.GetRackList().Count();
        if (_rack.GetJoinableTiles().empty())
            break;
        _rack.TryToJoinAllTiles();
    }
}

// How close the tile is to others of the hand.
int32_t AutoPlayer::UseOf(const Tile& tile) const {
    const Face face = tile.FaceIn(_indicator);
    int32_t use = 0;
    for (const TilePtr& other : _rack.GetRackList().GetTiles()) {
        if (other.get() == &tile || other->IsJoker)
            continue;
        const Face near = other->FaceIn(_indicator);
        const int32_t distance = std::abs(near.Number - face.Number);
        if (near == face)
            use += _rack.GetOpenType() == OpenType::Pairs ? 20 : 1;
        else if (near.Number == face.Number)
            use += 6;
        else if (near.Color == face.Color && distance <= 2)
            use += distance == 1 ? 7 : 4;
    }
    return use;
}

TilePtr AutoPlayer::ChooseDiscard(const std::vector<TilePtr>& takenByNext) const {
    const auto cost = [&](const TilePtr& tile) {
        if (tile->IsJoker)
            return 1000;
        int32_t sum = 10 * UseOf(*tile) - tile->Index; // rather a dear one
        if (!_grid.GetTileJoinableShowIndices(*tile).empty())
            sum += 500;
        const Face face = tile->FaceIn(_indicator);
        for (const TilePtr& taken : takenByNext) {
            const Face near = taken->FaceIn(_indicator);
            if (near.Number == face.Number || (near.Color == face.Color && std::abs(near.Number - face.Number) == 1))
                sum += 15;
        }
        return sum;
    };
    const auto tiles = _rack.GetRackList().GetTiles();
    return *std::ranges::min_element(tiles, {}, cost);
}
