#include "game/table/TurnRequests.h"

namespace {

int32_t RowOf(GridIndex cell) { return cell.GridListIndex * BoardRows::RunRows + cell.Index.RowIndex; }

// An okey that was joined and then replaced in the same turn has only passed through: the tile in its place was there
// from the beginning.
void ForgetDetours(std::vector<GridCommand>& turn) {
    for (size_t i = 0; i < turn.size(); ++i) {
        const auto* join = std::get_if<JoinTileCommand>(&turn[i]);
        if (!join || !join->ReplacementTile)
            continue;
        const auto placedIt = std::find_if(turn.begin(), turn.begin() + i, [&](const GridCommand& earlier) {
            const auto* before = std::get_if<JoinTileCommand>(&earlier);
            return before && before->Tile == join->ReplacementTile && before->Cell == join->Cell;
        });
        if (placedIt == turn.begin() + i)
            continue;
        std::get<JoinTileCommand>(*placedIt).Tile = join->Tile;
        turn.erase(turn.begin() + i--);
    }
}

// The part of an opened set that the hand alone could lay down at once: what was opened, and what was joined to it from
// the hand. The joins to this part are taken out of the turn.
std::pair<int32_t, int32_t> TakeReported(const OpenTileSetCommand& opened, const PlayerRack& rack,
                                         std::vector<GridCommand>& turn) {
    const auto& tiles = opened.Set->GetTiles();
    const auto findJoin = [&](const TilePtr& tile) {
        return std::ranges::find_if(turn, [&](const GridCommand& command) {
            const auto* join = std::get_if<JoinTileCommand>(&command);
            return join && join->Tile == tile;
        });
    };
    const auto isOpened = [&](const TilePtr& tile) {
        const auto join = findJoin(tile);
        return join == turn.end() || std::get<JoinTileCommand>(*join).ReplacementTile;
    };
    const auto begin = std::ranges::find_if(tiles, isOpened);
    auto first = static_cast<int32_t>(begin - tiles.begin());
    auto last = static_cast<int32_t>(std::find_if_not(begin, tiles.end(), isOpened) - tiles.begin());
    while (first > 0 && !rack.IsReplacedFromGrid(tiles[first - 1]))
        --first;
    while (last < opened.Set->Count() && !rack.IsReplacedFromGrid(tiles[last]))
        ++last;
    for (int32_t i = first; i < last; ++i) {
        if (const auto join = findJoin(tiles[i]); join != turn.end())
            turn.erase(join);
    }
    return {first, last};
}

void AddSplits(const std::vector<TileSetPtr>& opened, const TileGrid& grid, std::vector<Envelope>& requests) {
    int32_t newRow = grid.GetLastRowCountAt(TileGrid::RunList);
    for (const TileSetPtr& set : opened) {
        const auto cell = grid.FindSet(set);
        int32_t column = cell->Index.ColumnIndex;
        TileSet copy = *set; // the set itself is cut when the server says so
        for (const TileSetPtr& piece : copy.Split()) {
            if (newRow >= BoardRows::RunRows)
                return; // no room: then it stays long
            SplitTileSetRequest split{cell->Index.RowIndex, column += 3, newRow++};
            for (const TilePtr& tile : piece->GetTiles())
                split.TileIds.push_back(tile->Id);
            requests.push_back(Envelope::Of(split));
        }
    }
}

} // namespace

std::vector<Envelope> TurnRequests::Of(const PlayerRack& rack, const TileGrid& grid, const TilePtr& thrownTile) {
    std::vector<GridCommand> turn = rack.GetCommands();
    ForgetDetours(turn);
    std::vector<TileSetPtr> sets;
    std::map<TileSetPtr, Line> lines;
    for (const GridCommand& command : rack.GetCommands()) {
        const auto* opened = std::get_if<OpenTileSetCommand>(&command);
        if (!opened)
            continue;
        const auto [first, last] = TakeReported(*opened, rack, turn);
        const GridIndex cell = *grid.FindSet(opened->Set);
        Line& line = lines[opened->Set];
        line.SetRow(RowOf(cell));
        line.Column = cell.Index.ColumnIndex + first;
        for (int32_t i = first; i < last; ++i)
            line.TileIDs.push_back(opened->Set->GetTiles()[i]->Id);
        sets.push_back(opened->Set);
    }

    std::vector<Envelope> requests;
    OpenSetRequest opening;
    const auto flush = [&] {
        if (!opening.SortedLines.empty())
            requests.push_back(Envelope::Of(std::exchange(opening, {})));
    };
    for (const GridCommand& command : turn) {
        if (const auto* opened = std::get_if<OpenTileSetCommand>(&command)) {
            opening.SortedLines.push_back(lines[opened->Set]);
            continue;
        }
        flush();
        const auto& join = std::get<JoinTileCommand>(command);
        requests.push_back(Envelope::Of(
            JoinTileRequest{join.Tile->Id, BoardRows::ToServer(RowOf(join.Cell)), join.Cell.Index.ColumnIndex}));
    }
    flush();
    AddSplits(sets, grid, requests);
    requests.push_back(Envelope::Of(ThrowTileRequest{thrownTile->Id}));
    return requests;
}
