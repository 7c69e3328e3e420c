#pragma once

#include "game/table/Tile.h"

#include <optional>
#include <vector>

NAMED_ENUM(TileSetKind, Run, Pair, Group, Unsorted)

class TileSet;
using TileSetPtr = std::shared_ptr<TileSet>;

// Tiles side by side, and what they are worth: a run of one colour, a group of one number in different colours, a pair,
// or nothing. Once classified it keeps its kind.
class TileSet {
public:
    static constexpr int32_t LongestOnBoard = 5;

    // An okey left in the hand costs the base penalty.
    TileSet(std::vector<TilePtr> tiles, int32_t indicator, int32_t basePenaltyScore);

    TileSetKind Kind() const { return _kind; }
    bool IsSorted() const { return _kind != TileSetKind::Unsorted; }
    bool IsPair() const { return _kind == TileSetKind::Pair; }
    bool IsGroup() const { return _kind == TileSetKind::Group; }
    bool IsRun() const { return _kind == TileSetKind::Run; }
    bool IsRunOrGroup() const { return IsRun() || IsGroup(); }

    const std::vector<TilePtr>& GetTiles() const { return _tiles; }
    int32_t Count() const { return static_cast<int32_t>(_tiles.size()); }
    bool Contains(const TilePtr& tile) const;

    // The number at which a run begins, or that of a group or pair.
    int32_t Number() const { return _face.Number; }

    int32_t TotalScore() const; // a pair counts 1
    int32_t PenaltyScore() const;

    // Two okeys beside another tile are a group, unless they are known to stand for numbers of its colour.
    void Classify();
    void ReadAsRun();

    // Where a tile may be joined: -1 before the first one, `Count` after the last, or the place of an okey that it
    // replaces.
    std::vector<int32_t> GetJoinIndices(const Tile& tile) const;

    // At one of those places. Returns the okey that was replaced, if any.
    TilePtr JoinTileAt(const TilePtr& tile, int32_t index);

    // Undoes it. Returns the tile that was joined.
    TilePtr RecallJoin(const TilePtr& replacement, int32_t index);

    // A run that lies downwards turns round.
    void Reverse();

    // Cuts off what follows a place.
    TileSetPtr SplitAt(int32_t index);

    // Long sets lie on the board in pieces of three, the last one of three to five. This one keeps the first piece.
    std::vector<TileSetPtr> Split();

private:
    std::vector<int32_t> OkeyIndices() const;
    std::vector<int32_t> RunIndices(std::optional<int32_t> number) const;
    std::vector<int32_t> GroupIndices(const std::optional<Face>& face) const;
    std::optional<Face> FindPair() const;
    std::optional<Face> FindGroup() const;
    std::optional<Face> FindRun(bool isReversed) const;

    std::vector<TilePtr> _tiles;
    int32_t _indicator;
    int32_t _basePenaltyScore;
    TileSetKind _kind = TileSetKind::Unsorted;
    Face _face;
    bool _isReversed = false;
};
