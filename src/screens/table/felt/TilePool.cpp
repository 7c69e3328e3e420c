#include "screens/table/felt/TilePool.h"

namespace {

constexpr size_t poolSize = 50;
constexpr size_t mostInAFrame = 5;

std::unique_ptr<TileView> MakeTile(QQmlComponent& component) {
    return std::unique_ptr<TileView>(qobject_cast<TileView*>(component.create(component.creationContext())));
}

} // namespace

void TilePool::Warm(QQmlComponent& component) {
    for (size_t i = 0; i < mostInAFrame && _made < poolSize; ++i, ++_made)
        _tiles.push_back(MakeTile(component));
}

std::unique_ptr<TileView> TilePool::Take(QQmlComponent& component, QQuickItem& layer) {
    std::unique_ptr<TileView> tile;
    if (_tiles.empty()) {
        ++_made;
        tile = MakeTile(component);
    } else {
        tile = std::move(_tiles.back());
        _tiles.pop_back();
    }
    tile->setParentItem(&layer);
    return tile;
}

// Resets the tile for its next use: at rest, with its back up.
void TilePool::GiveBack(std::unique_ptr<TileView> tile) {
    tile->setParentItem(nullptr);
    tile->SetLooks({});
    _tiles.push_back(std::move(tile));
}
