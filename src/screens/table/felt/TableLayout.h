#pragma once

#include "game/table/Table.h"
#include "screens/table/felt/TablePlaces.h"

// A tile shrinks to this size on its way to the board.
constexpr double boardTileSize = 0.5;

enum class TileZone { Hand, Board, Pile, Seat };

// The place of a tile on the canvas.
struct TilePlace {
    QPointF corner;
    double size = 1; // 1 in the rack
    double order = 0;
    TileZone zone = TileZone::Pile;
    QPointF origin; // where the tile starts if it was never seen before
    bool isHidden = false;
};

// Computes the place of each tile.
struct TableLayout {
    TablePlaces places;
    double boardScale = 0.85; // the board grows during the player's own turn, from the middle of its lower edge
    bool showsThrown = false; // all tiles of the piles side by side, not only the upper three
    bool hasPairs = true;

    static constexpr QSizeF tile{84, 116};

    double ScaleOfBoard(bool isMagnified) const;
    QSizeF BoardSize() const { return {hasPairs ? 1640.0 : 1300.0, 762}; }
    QRectF PileOf(int32_t place) const { return {places.piles[place], QSizeF(104, 132)}; }
    QRectF Finish() const; // draw pile and indicator: the last tile may be thrown there, too

    QPointF ToBoard(QPointF onBoard) const; // converts to the canvas
    QPointF FromBoard(QPointF onCanvas) const;
    static QPointF OnBoard(GridIndex cell); // on the board at its full size
    QPointF CornerOf(GridIndex cell) const { return ToBoard(OnBoard(cell)); }
    std::optional<GridIndex> CellAt(QPointF point) const;
    static QRectF RowOf(GridIndex cell); // the cell's row within its block of the board
    static QRectF ColumnOf(GridIndex cell);

    QPointF CornerOf(Index2D rackCell) const;
    Index2D RackCellAt(QPointF point) const; // the nearest cell

    std::map<TilePtr, TilePlace> PlaceAll(Table& table) const;

private:
    QPointF SeatAt(const Table& table, int32_t place) const; // for a tile in the middle of that seat's portrait
    void PlaceBoard(Table& table, std::map<TilePtr, TilePlace>& tiles) const;
    void PlacePile(Table& table, int32_t place, std::map<TilePtr, TilePlace>& tiles) const; // the pile of that place
};
