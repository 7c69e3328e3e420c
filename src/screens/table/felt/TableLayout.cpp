#include "screens/table/felt/TableLayout.h"

#include <cmath>

namespace {

constexpr double cellWidth = 48;
constexpr double cellHeight = 54;
constexpr double firstRow = 44;
constexpr int32_t rowsOfBlock = 13;
constexpr QPointF boardFoot(960, 774); // the middle of its lower edge
constexpr std::array runBlocks{16.0, 660.0};
constexpr std::array pairBlocks{1304.0, 1416.0, 1528.0};
constexpr double rackStep = 88;
constexpr QPointF rackStart{22, 16};
constexpr double rackRow = 130;

// Above the felt and the board, below what is moving.
constexpr double boardOrder = 10;
constexpr double pileOrder = 20;
constexpr double rackOrder = 30;
constexpr double fanOrder = 70;
constexpr double fannedPile = 840;

double BlockOf(int32_t list, int32_t row) {
    const auto block = static_cast<size_t>(row / rowsOfBlock);
    return list == TileGrid::PairList ? pairBlocks.at(block) : runBlocks.at(block);
}

// Two players sit face to face. Without a hand before him, the lowest one sits in the middle.
QPointF SeatAt(Table& table, int32_t place) {
    const QPointF seat = TableLayout::SeatOf(table.GetPlayerCount() == 2 ? place * 2 : place);
    return place == 0 && !table.GetPlayerRack() ? QPointF(boardFoot.x() - TableLayout::tile.width() / 2, seat.y())
                                                : seat;
}

int32_t ColumnsOf(int32_t list) { return list == TileGrid::PairList ? 2 : 13; }

} // namespace

QRectF TableLayout::PileOf(int32_t place) {
    constexpr std::array<QPointF, 4> corners{{{1792, 640}, {1792, 136}, {24, 136}, {24, 640}}};
    return {corners.at(static_cast<size_t>(place)), QSizeF(104, 132)};
}

QPointF TableLayout::SeatOf(int32_t place) {
    constexpr std::array<QPointF, 4> middles{{{1794, 892}, {1794, 412}, {840, 62}, {126, 412}}};
    return middles.at(static_cast<size_t>(place)) - QPointF(tile.width(), tile.height()) / 2;
}

QPointF TableLayout::ToBoard(QPointF onBoard) const {
    return boardFoot + (onBoard - QPointF(BoardSize().width() / 2, BoardSize().height())) * boardScale;
}

QPointF TableLayout::FromBoard(QPointF onCanvas) const {
    return (onCanvas - boardFoot) / boardScale + QPointF(BoardSize().width() / 2, BoardSize().height());
}

QPointF TableLayout::OnBoard(GridIndex cell) {
    const int32_t row = cell.Index.RowIndex;
    return {BlockOf(cell.GridListIndex, row) + cellWidth * cell.Index.ColumnIndex + 1,
            firstRow + cellHeight * (row % rowsOfBlock) + 1};
}

std::optional<GridIndex> TableLayout::CellAt(QPointF point) const {
    const QPointF local = FromBoard(point);
    if (!QRectF({0, 0}, BoardSize()).contains(local))
        return std::nullopt;
    const int32_t row = std::clamp(static_cast<int32_t>((local.y() - firstRow) / cellHeight), 0, rowsOfBlock - 1);
    for (const int32_t list : {TileGrid::RunList, TileGrid::PairList}) {
        const int32_t columns = ColumnsOf(list);
        const int32_t blocks = list == TileGrid::RunList ? 2 : 3;
        for (int32_t block = 0; block < blocks; ++block) {
            const double left = BlockOf(list, block * rowsOfBlock);
            if (local.x() >= left - 8 && local.x() < left + columns * cellWidth + 8) {
                const auto column = std::clamp(static_cast<int32_t>((local.x() - left) / cellWidth), 0, columns - 1);
                return GridIndex{{column, row + block * rowsOfBlock}, list};
            }
        }
    }
    return GridIndex{{0, row}, TileGrid::RunList};
}

QRectF TableLayout::RowOf(GridIndex cell) {
    const int32_t row = cell.Index.RowIndex;
    return {BlockOf(cell.GridListIndex, row), firstRow + cellHeight * (row % rowsOfBlock),
            cellWidth * ColumnsOf(cell.GridListIndex), cellHeight};
}

QRectF TableLayout::ColumnOf(GridIndex cell) {
    return {BlockOf(cell.GridListIndex, cell.Index.RowIndex) + cellWidth * cell.Index.ColumnIndex, firstRow, cellWidth,
            cellHeight * rowsOfBlock};
}

QPointF TableLayout::CornerOf(Index2D cell) {
    return rack.topLeft() + rackStart + QPointF(rackStep * cell.ColumnIndex, rackRow * cell.RowIndex);
}

Index2D TableLayout::RackCellAt(QPointF point) {
    const QPointF local = point - rack.topLeft() - rackStart - QPointF(tile.width(), tile.height()) / 2;
    return {std::clamp(static_cast<int32_t>(std::lround(local.x() / rackStep)), 0, RackList::ColumnCount - 1),
            std::clamp(static_cast<int32_t>(std::lround(local.y() / rackRow)), 0, RackList::RowCount - 1)};
}

std::map<TilePtr, TilePlace> TableLayout::PlaceAll(Table& table) const {
    std::map<TilePtr, TilePlace> places;
    PlaceBoard(table, places);
    for (int32_t place = 0; place < table.GetPlayerCount(); ++place)
        PlacePile(table, place, places);
    for (int32_t place = 0; place < table.GetPlayerCount(); ++place) {
        for (const TilePtr& each : table.GetRack(place).GetTakenTiles())
            places[each] = {SeatAt(table, place), 1, pileOrder, TileZone::Seat, drawPile};
    }
    if (const TilePtr& top = table.GetPool().GetTopTile())
        places[top] = {drawPile, 1, pileOrder, TileZone::Pile, drawPile};
    if (PlayerRack* rack = table.GetPlayerRack()) {
        for (const TilePtr& each : rack->GetRackList().GetTiles())
            places[each] = {CornerOf(*rack->GetRackList().Find(each)), 1, rackOrder, TileZone::Hand, drawPile};
    }
    return places;
}

void TableLayout::PlaceBoard(Table& table, std::map<TilePtr, TilePlace>& places) const {
    QPointF origin = drawPile; // of a tile that appears there
    for (int32_t place = 0; place < table.GetPlayerCount(); ++place) {
        if (&table.GetRack(place) == table.GetLastToLayDown())
            origin = SeatAt(table, place);
    }
    for (const TileSetPtr& set : table.GetGrid().GetSets()) {
        GridIndex cell = *table.GetGrid().FindSet(set);
        for (const TilePtr& each : set->GetTiles()) {
            places[each] = {CornerOf(cell), boardScale * boardTileSize, boardOrder, TileZone::Board, origin};
            ++cell.Index.ColumnIndex;
        }
    }
}

void TableLayout::PlacePile(Table& table, int32_t place, std::map<TilePtr, TilePlace>& places) const {
    const auto& pile = table.GetPile(place).GetTiles();
    const bool isDuel = table.GetPlayerCount() == 2; // then the other one's pile lies at the left, to be drawn from
    const QPointF corner = PileOf(isDuel && place == 1 ? 3 : place).topLeft() + QPointF(10, 9);
    const size_t hidden = pile.size() > 3 && !showsThrown ? pile.size() - 3 : 0; // nobody sees the ones below
    const double step = std::min(88.0, fannedPile / std::max(1.0, double(pile.size())));
    const double way = corner.x() > boardFoot.x() ? -step : step;
    const bool givesWay = corner.y() < boardFoot.y() / 2 && boardScale == 1 && !showsThrown;
    for (size_t i = hidden; i < pile.size(); ++i) {
        const QPointF aside(showsThrown ? way * double(pile.size() - 1 - i) : 0, 0);
        const double order = (showsThrown ? fanOrder : pileOrder) + double(i) / 1000;
        places[pile[i]] = {corner + aside, 1, order, TileZone::Pile, SeatAt(table, place), givesWay};
    }
}
