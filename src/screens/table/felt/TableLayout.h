#pragma once

#include "game/table/Table.h"
#include "screens/table/felt/TablePlaces.h"

// A tile shrinks to this on its way to the board.
constexpr double boardTileSize = 0.5;

enum class TileZone { Hand, Board, Pile, Seat };

// Where a tile belongs on the canvas.
struct TilePlace {
    QPointF corner;
    double size = 1; // of one in the rack
    double order = 0;
    TileZone zone = TileZone::Pile;
    QPointF origin; // where it comes from when nobody has seen it before
    bool isHidden = false;
};

// Where each tile lies.
struct TableLayout {
    TablePlaces places;
    double boardScale = 0.85; // grows from the middle of its lower edge in the player's own turn
    bool showsThrown = false; // all tiles of the piles side by side, not only the upper ones
    bool hasPairs = true;

    static constexpr QSizeF tile{84, 116};

    double ScaleOfBoard(bool isMagnified) const;
    QSizeF BoardSize() const { return {hasPairs ? 1640.0 : 1300.0, 762}; }
    QRectF PileOf(int32_t place) const { return {places.piles[place], QSizeF(104, 132)}; }
    QRectF Finish() const; // draw pile and indicator: where the last tile may be thrown, too

    QPointF ToBoard(QPointF onBoard) const; // to the canvas
    QPointF FromBoard(QPointF onCanvas) const;
    static QPointF OnBoard(GridIndex cell); // as long as it is drawn at its full size
    QPointF CornerOf(GridIndex cell) const { return ToBoard(OnBoard(cell)); }
    std::optional<GridIndex> CellAt(QPointF point) const;
    static QRectF RowOf(GridIndex cell); // within its block of the board
    static QRectF ColumnOf(GridIndex cell);

    QPointF CornerOf(Index2D rackCell) const;
    Index2D RackCellAt(QPointF point) const; // the nearest one

    std::map<TilePtr, TilePlace> PlaceAll(Table& table) const;

private:
    QPointF SeatAt(const Table& table, int32_t place) const; // a tile's place in the middle of its portrait
    void PlaceBoard(Table& table, std::map<TilePtr, TilePlace>& tiles) const;
    void PlacePile(Table& table, int32_t place, std::map<TilePtr, TilePlace>& tiles) const; // of the seat at that place
};
