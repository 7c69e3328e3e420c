#include "screens/table/felt/TileGrip.h"

#include "screens/table/felt/TableLayout.h"

#include <QLineF>

namespace {

constexpr double trembling = 10;

} // namespace

bool TileGrip::Follow(QPointF finger) {
    _finger = finger;
    _hasMoved = _hasMoved || QLineF(_start, finger).length() >= trembling;
    return _hasMoved;
}

QPointF TileGrip::Middle() const {
    return Corner() + QPointF(TableLayout::tile.width(), TableLayout::tile.height()) / 2 * size;
}
