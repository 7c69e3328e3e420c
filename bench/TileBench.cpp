#include "Frames.h"
#include "screens/table/felt/TilePool.h"

#include <benchmark/benchmark.h>

#include <QQmlComponent>

namespace {

constexpr int tileCount = 106;
constexpr int columns = 18;

QPointF PlaceOf(int tile) { return {100.0 + tile % columns * 95, 100.0 + int(tile / columns) * 150}; }

// Moves the last tile, as a finger would.
std::vector<double> Move(Application& application, const std::vector<std::unique_ptr<QQuickItem>>& tiles) {
    std::vector<double> frames;
    for (int i = 0; i < 300; ++i) {
        const double begin = CpuTime();
        tiles.back()->setPosition({200.0 + i % 100 * 12, 300.0 + i % 50 * 8});
        Draw(application);
        frames.push_back(CpuTime() - begin);
    }
    return frames;
}

} // namespace

// Promised for 106 tiles and one of them under the finger, at 1280 x 720: a median below 1 ms, 99 of 100 frames below
// 3 ms, and at most twice what bare pictures take.
static void DragAmongAllTiles(benchmark::State& state) {
    Application& application = TheApplication();
    for (int i = 0; i < 60; ++i) // until pictures are loaded in the size in which they are seen
        Draw(application);
    QQmlComponent tile(&application.engine);
    tile.setData("import Okey.Table\nTableTile {}", QUrl("qrc:/Tile.qml"));
    QQmlComponent picture(&application.engine);
    picture.setData("import QtQuick\nimport Okey.Engine\nImage { width: 108; height: 138; "
                    "sourceSize: Qt.size(width * GamePalette.canvasScale, height * GamePalette.canvasScale); "
                    "source: \"image://tiles/rack/red-7\" }",
                    QUrl("qrc:/Picture.qml"));
    const auto fill = [&](QQmlComponent& component) {
        std::vector<std::unique_ptr<QQuickItem>> items;
        for (int i = 0; i < tileCount; ++i) {
            items.emplace_back(qobject_cast<QQuickItem*>(component.create()));
            application.stage.Place(*items.back(), Layer::Tile, i);
            items.back()->setPosition(PlaceOf(i));
            if (auto* view = qobject_cast<TileView*>(items.back().get()))
                view->SetLooks({.face = "red-7"});
        }
        for (int i = 0; i < 10; ++i)
            Draw(application);
        return items;
    };
    std::vector<double> tiles;
    std::vector<double> pictures;
    for (auto _ : state) {
        tiles = Move(application, fill(tile));
        pictures = Move(application, fill(picture));
    }
    state.counters["median ms"] = ShareOf(tiles, 0.5);
    state.counters["99th ms"] = ShareOf(tiles, 0.99);
    state.counters["times a picture"] = ShareOf(tiles, 0.5) / ShareOf(pictures, 0.5);
}
BENCHMARK(DragAmongAllTiles)->Iterations(1);

// Makes the fifty tiles that a table keeps ready. Promised: no frame above 33 ms.
static void WarmTheTiles(benchmark::State& state) {
    Application& application = TheApplication();
    QQmlComponent tile(&application.engine);
    tile.setData("import Okey.Table\nTableTile {}", QUrl("qrc:/Tile.qml"));
    double longest = 0;
    for (auto _ : state) {
        TilePool pool;
        for (int i = 0; i < 10; ++i) {
            const double begin = CpuTime();
            pool.Warm(tile);
            longest = std::max(longest, CpuTime() - begin);
        }
    }
    state.counters["longest frame ms"] = longest;
}
BENCHMARK(WarmTheTiles)->Iterations(3);
