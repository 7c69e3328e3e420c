#pragma once

#include <QPointF>

// A finger on a tile. Fingers tremble, so the tile stays until the finger has moved some way. Then it hangs on the
// finger where it was touched, a little larger and raised, so that the finger does not hide its number.
class TileGrip {
public:
    static constexpr double size = 1.05;
    static constexpr double rise = 22;

    TileGrip(QPointF finger, QPointF corner) : _start(finger), _finger(finger), _inTile(finger - corner) {}

    bool Follow(QPointF finger); // true once the tile moves
    bool HasMoved() const { return _hasMoved; }
    QPointF Corner() const { return _finger - _inTile * size - QPointF(0, rise); } // the tile's upper left corner
    QPointF Middle() const; // the tile's middle decides where it is dropped, not the finger

private:
    QPointF _start;
    QPointF _finger;
    QPointF _inTile;
    bool _hasMoved = false;
};
