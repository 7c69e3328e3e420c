#pragma once

#include "screens/table/felt/TileView.h"

#include <QQmlComponent>

#include <memory>
#include <vector>

// Tiles that are not in use. Making a tile takes time: so fifty are ready before the first hand is dealt, and they are
// used again and again.
class TilePool {
public:
    void Warm(QQmlComponent& component); // makes a few tiles; call it once a frame
    std::unique_ptr<TileView> Take(QQmlComponent& component, QQuickItem& layer);
    void GiveBack(std::unique_ptr<TileView> tile);

private:
    std::vector<std::unique_ptr<TileView>> _tiles;
    size_t _made = 0;
};
