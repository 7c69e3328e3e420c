#pragma once

#include "game/messages/BoardRows.h"
#include "game/table/ModeRules.h"
#include "game/table/TableViews.h"
#include "game/table/TileSet.h"

// All opened sets of a table. Runs and groups lie in one grid, where a column is a number, pairs in another one. A row
// holds one set. The rows are counted across both grids wherever the server speaks of them.
class TileGrid {
public:
    static constexpr int32_t RunList = 0;
    static constexpr int32_t PairList = 1;

    explicit TileGrid(const ModeRules& rules, const TableViews& views = {});

    const ModeRules& Rules() const { return _rules; }

    // The grid that takes such sets, if this table has one.
    std::optional<int32_t> FindListFor(const TileSet& set) const;
    bool HasRoomFor(int32_t sets, int32_t list) const;

    // In the next free row, or in the given one, counted across the grids. Nothing if it does not fit there.
    std::optional<int32_t> TryToInsertSet(const TileSetPtr& set, std::optional<int32_t> row = {});
    std::optional<int32_t> TryToInsertSet(const TileSetPtr& set, const Line& line); // as the server tells it
    void RecallTileSet(const TileSetPtr& set);

    // Where the player may join a tile. Who has not opened yet may only add to the sets of this turn, and nobody may
    // add more than two tiles in a row to an older set.
    std::vector<Index2D> GetJoinableIndicesAt(int32_t list, const Tile& tile, bool hasOpened) const;

    // The same for a tile that was dropped there: the nearest cell of that row.
    std::optional<Index2D> FindCellToJoin(const Tile& tile, GridIndex dropped, bool hasOpened) const;

    // Where a tile fits at all.
    std::vector<GridIndex> GetTileJoinableShowIndices(const Tile& tile) const;

    bool HoldsOkey(GridIndex cell) const;

    // Nothing if it does not fit; else the okey that it replaced, or null.
    std::optional<TilePtr> TryToJoinTileAt(const TilePtr& tile, GridIndex cell);
    void RecallJoin(const TilePtr& replacement, GridIndex cell);

    // Cuts a run before this cell; what is cut off moves to the next free row. A long run may be cut several times.
    // What lies in the row is meant, else a piece that was cut from there. Returns what was cut off.
    TileSetPtr TryToSplit(Index2D cell);

    void EndTurn();
    void SetMinScoreToOpen(int32_t list, int32_t score);
    int32_t GetMinScoreToOpen(int32_t list) const { return _lists.at(list).minScore; }
    void RaiseMinScore(int32_t openNumber); // of somebody's opening, where each must be better than the last

    int32_t GetListCount() const { return static_cast<int32_t>(_lists.size()); }
    int32_t GetSetCountAt(int32_t list) const { return static_cast<int32_t>(_lists.at(list).sets.size()); }
    int32_t GetLastRowCountAt(int32_t list) const;
    std::optional<GridIndex> FindSet(const TileSetPtr& set) const; // its first cell
    std::vector<TileSetPtr> GetSets() const;

    void Reset();
    QString ToString() const; // for the log

private:
    struct PlacedSet {
        TileSetPtr set;
        Index2D start;
        int32_t firstRow; // of the run from which it was cut; else its own
    };

    struct GridList {
        int32_t rowCount;
        int32_t baseMinScore;
        int32_t minScore = baseMinScore;
        std::vector<PlacedSet> sets;
        std::vector<TileSetPtr> setsOfTurn;
        std::vector<std::vector<Index2D>> joinsOfTurn; // cells that touch each other
    };

    static int32_t ColumnOf(const TileSet& set);
    static void ReadAt(int32_t column, TileSet& set);
    PlacedSet* FindRow(int32_t list, int32_t row);
    TilePtr TileAt(const GridList& list, Index2D cell) const;
    std::vector<Index2D> GetJoinIndices(int32_t list, const Tile& tile, bool hasOpened) const;
    bool IsThirdInARow(const GridList& list, Index2D cell) const;
    void RememberJoin(GridList& list, Index2D cell);

    const ModeRules& _rules;
    INotificationAlert& _alert;
    std::vector<GridList> _lists;
};
