#include "debug/TilePlayground.h"

#include "screens/table/felt/TableLayout.h"

#include <QRandomGenerator>

namespace {

constexpr size_t tileCount = 106;
constexpr size_t dealtInAFrame = 5;
constexpr auto holdTime = 500ms;
constexpr QPointF pile{918, 300};
constexpr QRectF felt{60, 20, 1720, 620}; // in which the tiles' corners lie

QString FaceOf(size_t tile) {
    constexpr std::array colors{"red", "blue", "black", "yellow"};
    const size_t kind = tile / 2; // each tile exists twice
    return kind < 52 ? QString("%1-%2").arg(colors.at(kind / 13)).arg(kind % 13 + 1) : "fake";
}

QPointF Anywhere() {
    QRandomGenerator& random = *QRandomGenerator::global();
    return felt.topLeft() + QPointF(random.bounded(felt.width()), random.bounded(felt.height()));
}

} // namespace

TilePlayground::TilePlayground() {
    FrameClock::Instance().Each(FrameStep::Update, lifetime, [this] { Update(); });
}

PanelRow TilePlayground::Row() {
    return {PanelName::TilePlayground,
            QUrl("qrc:/qt/qml/Okey/Debug/TilePlaygroundPanel.qml"),
            {Layer::Transition, 105},
            [](PanelView&) {}};
}

void TilePlayground::Update() {
    if (!_tileLayer)
        return;
    if (_tiles.size() < tileCount)
        Deal();
    for (LooseTile& tile : _tiles) {
        if (&tile != _held)
            tile.view->Settle(tile.place, 1, tile.order, TileMove::Flown, 0ms);
        tile.view->Update(FrameClock::Instance().Now());
    }
}

void TilePlayground::Deal() {
    _tiles.reserve(tileCount); // no reallocation, because the finger may already hold a tile
    for (size_t i = 0; i < dealtInAFrame && _tiles.size() < tileCount; ++i) {
        LooseTile tile{_pool.Take(*_tileComponent, *_tileLayer), Anywhere(), ++_top};
        tile.view->SetLooks({.face = FaceOf(_tiles.size())});
        tile.view->PutAt(pile, 1, tile.order);
        _tiles.push_back(std::move(tile));
    }
}

void TilePlayground::stack() {
    for (LooseTile& tile : _tiles)
        tile.place = pile;
}

void TilePlayground::scatter() {
    for (LooseTile& tile : _tiles)
        tile.place = Anywhere();
}

TilePlayground::LooseTile* TilePlayground::FindTileAt(QPointF point) {
    LooseTile* upper = nullptr;
    for (LooseTile& tile : _tiles) {
        if (QRectF(tile.view->position(), TableLayout::tile).contains(point) && (!upper || tile.order > upper->order))
            upper = &tile;
    }
    return upper;
}

void TilePlayground::mousePressEvent(QMouseEvent* event) {
    PanelView::mousePressEvent(event);
    _held = FindTileAt(event->position());
    if (!_held)
        return;
    _held->order = ++_top;
    _grip.emplace(event->position(), _held->view->position());
    _held->view->PutAt(_grip->Corner(), TileGrip::size, _top);
    _hold.Start(holdTime, [this] { Turn(); });
}

void TilePlayground::mouseMoveEvent(QMouseEvent* event) {
    if (_held && _grip->Follow(event->position()))
        _held->view->PutAt(_grip->Corner(), TileGrip::size, _top);
}

void TilePlayground::mouseReleaseEvent(QMouseEvent*) {
    if (_held && _grip->HasMoved()) {
        const TableLayout layout;
        if (layout.places.rack.contains(_grip->Middle()))
            PutInRack(*_held, layout.CornerOf(layout.RackCellAt(_grip->Middle())));
        else
            _held->place = _grip->Corner();
    }
    LetGo();
}

// A tile that already lies there takes this tile's old place.
void TilePlayground::PutInRack(LooseTile& tile, QPointF corner) {
    for (LooseTile& other : _tiles) {
        if (other.place == corner)
            other.place = tile.place;
    }
    tile.place = corner;
}

void TilePlayground::Turn() {
    if (!_held || _grip->HasMoved() || _held->view->Looks().face == "fake") // the fake okey has no other side
        return;
    TileLooks looks = _held->view->Looks();
    looks.isTurned = !looks.isTurned;
    looks.face = looks.isTurned ? "okey-" + looks.face : looks.face.mid(5);
    _held->view->SetLooks(looks);
    LetGo();
}

void TilePlayground::LetGo() {
    _hold.Cancel();
    _held = nullptr;
}

#include "moc_TilePlayground.cpp"
