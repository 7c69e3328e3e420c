#include "game/table/TileSet.h"

#include <algorithm>

TileSet::TileSet(std::vector<TilePtr> tiles, int32_t indicator, int32_t basePenaltyScore)
    : _tiles(std::move(tiles)),
      _indicator(indicator),
      _basePenaltyScore(basePenaltyScore) {
    Classify();
}

// The order matters: any tile with two okeys is a group, not a run.
void TileSet::Classify() {
    const auto is = [this](TileSetKind kind, const std::optional<Face>& face) {
        if (face) {
            _kind = kind;
            _face = *face;
        }
        return face.has_value();
    };
    _isReversed = !is(TileSetKind::Pair, FindPair()) && !is(TileSetKind::Group, FindGroup())
                  && !is(TileSetKind::Run, FindRun(false)) && is(TileSetKind::Run, FindRun(true));
}

void TileSet::ReadAsRun() {
    if (const auto start = FindRun(false)) {
        _kind = TileSetKind::Run;
        _face = *start;
    }
}

std::optional<Face> TileSet::FindPair() const {
    if (_tiles.size() != 2 || (_tiles[0]->IsJoker && _tiles[1]->IsJoker))
        return std::nullopt;
    const Face first = _tiles[0]->FaceIn(_indicator);
    const Face second = _tiles[1]->FaceIn(_indicator);
    if (_tiles[0]->IsJoker)
        return second;
    return _tiles[1]->IsJoker || first == second ? std::optional(first) : std::nullopt;
}

std::optional<Face> TileSet::FindGroup() const {
    if (_tiles.size() != 3 && _tiles.size() != 4)
        return std::nullopt;
    std::vector<Face> faces;
    for (const TilePtr& tile : _tiles) {
        if (tile->IsJoker)
            continue;
        const Face face = tile->FaceIn(_indicator);
        if (!faces.empty() && faces[0].Number != face.Number)
            return std::nullopt;
        if (std::ranges::find(faces, face) != faces.end())
            return std::nullopt;
        faces.push_back(face);
    }
    return faces.empty() ? std::nullopt : std::optional(faces[0]);
}

std::optional<Face> TileSet::FindRun(bool isReversed) const {
    if (_tiles.size() < 3)
        return std::nullopt;
    std::optional<Face> start;
    for (int32_t i = 0; i < Count(); ++i) {
        const Tile& tile = *_tiles[isReversed ? Count() - 1 - i : i];
        if (tile.IsJoker)
            continue;
        Face expected = tile.FaceIn(_indicator);
        expected.Number -= i;
        if (start && *start != expected)
            return std::nullopt;
        start = expected;
    }
    const bool isOnBoard = start && start->Number >= 1 && start->Number + Count() - 1 <= Tile::NumberCount;
    return isOnBoard ? start : std::nullopt;
}

bool TileSet::Contains(const TilePtr& tile) const { return std::ranges::find(_tiles, tile) != _tiles.end(); }

int32_t TileSet::TotalScore() const {
    switch (_kind) {
    case TileSetKind::Run:
        return Count() * (2 * Number() + Count() - 1) / 2;
    case TileSetKind::Group:
        return Count() * Number();
    case TileSetKind::Pair:
        return 1;
    case TileSetKind::Unsorted:
        break;
    }
    return 0;
}

int32_t TileSet::PenaltyScore() const {
    int32_t score = 0;
    for (const TilePtr& tile : _tiles)
        score += tile->IsJoker ? _basePenaltyScore : tile->FaceIn(_indicator).Number;
    return score;
}

std::vector<int32_t> TileSet::GetJoinIndices(const Tile& tile) const {
    const Face face = tile.FaceIn(_indicator);
    if (IsPair() && face == _face && !tile.IsJoker)
        return OkeyIndices();
    if (IsRun() && (tile.IsJoker || face.Color == _face.Color))
        return RunIndices(tile.IsJoker ? std::nullopt : std::optional(face.Number));
    if (IsGroup() && (tile.IsJoker || face.Number == Number()))
        return GroupIndices(tile.IsJoker ? std::nullopt : std::optional(face));
    return {};
}

std::vector<int32_t> TileSet::OkeyIndices() const {
    std::vector<int32_t> indices;
    for (int32_t i = 0; i < Count(); ++i) {
        if (_tiles[i]->IsJoker)
            indices.push_back(i);
    }
    return indices;
}

// An okey, which has no number, fits at both ends.
std::vector<int32_t> TileSet::RunIndices(std::optional<int32_t> number) const {
    const int32_t before = Number() - 1;
    const int32_t after = Number() + Count();
    std::vector<int32_t> indices;
    if (before > 0 && number.value_or(before) == before)
        indices.push_back(-1);
    if (after <= Tile::NumberCount && number.value_or(after) == after)
        indices.push_back(Count());
    if (number > before && number < after && _tiles[*number - Number()]->IsJoker)
        indices.push_back(*number - Number());
    return indices;
}

// An okey, which has no face, makes it longer only.
std::vector<int32_t> TileSet::GroupIndices(const std::optional<Face>& face) const {
    const bool isThere = std::ranges::any_of(
        _tiles, [&](const TilePtr& other) { return !other->IsJoker && other->FaceIn(_indicator) == face; });
    if (isThere)
        return {};
    if (Count() < 4) // a group grows towards the middle of the board
        return {Number() <= 7 ? Count() : -1};
    return face ? OkeyIndices() : std::vector<int32_t>();
}

TilePtr TileSet::JoinTileAt(const TilePtr& tile, int32_t index) {
    if (index >= 0 && index < Count())
        return std::exchange(_tiles[index], tile);
    _tiles.insert(index < 0 ? _tiles.begin() : _tiles.end(), tile);
    if (index < 0 && IsRun())
        --_face.Number;
    return nullptr;
}

TilePtr TileSet::RecallJoin(const TilePtr& replacement, int32_t index) {
    if (replacement)
        return std::exchange(_tiles.at(index), replacement);
    const TilePtr joined = _tiles.at(index);
    _tiles.erase(_tiles.begin() + index);
    if (index == 0 && IsRun())
        ++_face.Number;
    return joined;
}

void TileSet::Reverse() {
    if (std::exchange(_isReversed, false))
        std::ranges::reverse(_tiles);
}

TileSetPtr TileSet::SplitAt(int32_t index) {
    const auto cut = _tiles.begin() + index;
    auto rest = std::make_shared<TileSet>(std::vector(cut, _tiles.end()), _indicator, _basePenaltyScore);
    _tiles.erase(cut, _tiles.end());
    return rest;
}

std::vector<TileSetPtr> TileSet::Split() {
    std::vector<TileSetPtr> pieces;
    if (Count() <= LongestOnBoard)
        return pieces;
    pieces.push_back(SplitAt(3));
    Classify(); // three tiles of a run may be a group: two okeys and another
    while (pieces.back()->Count() > LongestOnBoard) {
        const TileSetPtr rest = pieces.back()->SplitAt(3);
        pieces.back()->Classify();
        pieces.push_back(rest);
    }
    return pieces;
}
