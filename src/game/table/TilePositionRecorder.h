#pragma once

#include "game/foundation/preferences/Prefs.h"
#include "game/table/RackList.h"

struct TilePosition {
    int32_t TileId = 0;
    int32_t ColumnIndex = 0;
    int32_t RowIndex = 0;

    FIELDS(TileId, ColumnIndex, RowIndex)
};

struct TilePositions {
    std::vector<TilePosition> Positions;

    FIELDS(Positions)
};

// The server knows the tiles of a hand but not how the player has arranged them. This remembers it for the running
// round, also over a restart of the game. Only the last round is kept.
class TilePositionRecorder {
public:
    explicit TilePositionRecorder(Prefs* prefs) : _prefs(prefs) {} // without preferences it remembers nothing
    bool IsKept() const { return _prefs != nullptr; }

    void UpdateGameData(int64_t gameId, int32_t round);
    void SaveTilePositions(const RackList& hand);

    // Puts the tiles back where they lay. Those without a place of their own go where there is room.
    void MoveToSavedIndices(RackList& hand) const;

private:
    Prefs* _prefs;
    QString _key;
};
