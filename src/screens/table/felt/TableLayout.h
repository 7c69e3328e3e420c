#pragma once

#include "game/table/Table.h"

#include <QRectF>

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

// All places of the table, in pixels of the canvas. Upper left corners.
struct TableLayout {
    double boardScale = 0.85; // grows from the middle of its lower edge in the player's own turn
    bool showsThrown = false; // all tiles of the piles side by side, not only the upper ones
    bool hasPairs = true;

    QSizeF BoardSize() const { return {hasPairs ? 1640.0 : 1300.0, 762}; }
    static constexpr QRectF rack{236, 796, 1448, 276};
    static constexpr QSizeF tile{84, 116};
    static constexpr QPointF drawPile{26, 796};
    static constexpr QRectF finish{16, 780, 210,
                                   164}; // draw pile and indicator: where the last tile may be thrown, too

    static QRectF PileOf(int32_t place);  // onto which the seat at that place throws
    static QPointF SeatOf(int32_t place); // a tile's place in the middle of its portrait

    QPointF ToBoard(QPointF onBoard) const; // to the canvas
    QPointF FromBoard(QPointF onCanvas) const;
    static QPointF OnBoard(GridIndex cell); // as long as it is drawn at its full size
    QPointF CornerOf(GridIndex cell) const { return ToBoard(OnBoard(cell)); }
    std::optional<GridIndex> CellAt(QPointF point) const;
    static QRectF RowOf(GridIndex cell); // within its block of the board
    static QRectF ColumnOf(GridIndex cell);

    static QPointF CornerOf(Index2D rackCell);
    static Index2D RackCellAt(QPointF point); // the nearest one

    std::map<TilePtr, TilePlace> PlaceAll(Table& table) const;

private:
    void PlaceBoard(Table& table, std::map<TilePtr, TilePlace>& places) const;
    void PlacePile(Table& table, int32_t place,
                   std::map<TilePtr, TilePlace>& places) const; // of the seat at that place
};
