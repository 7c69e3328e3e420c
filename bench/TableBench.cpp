#include "Frames.h"
#include "sdk/core/Traffic.h"

#include <benchmark/benchmark.h>

#include <QMouseEvent>

namespace {

TableView* FindTable(QQuickItem& item) {
    if (auto* table = qobject_cast<TableView*>(&item))
        return table;
    for (QQuickItem* child : item.childItems()) {
        if (TableView* table = FindTable(*child))
            return table;
    }
    return nullptr;
}

void Pass(Application& application) {
    do
        QCoreApplication::processEvents();
    while (!Traffic::IsQuiet());
    Draw(application);
}

// A table in the middle of a game.
TableView& SitDown(Application& application) {
    if (!application.game.IsConnected()) {
        application.Start();
        for (int i = 0; i < 30; ++i)
            Pass(application);
        application.login->LogIn(LoginType::Guest);
        for (int i = 0; i < 600; ++i)
            Pass(application);
    }
    application.game.Send(PlayNowRequest());
    for (;;) {
        Pass(application);
        TableView* table = FindTable(*application.window.contentItem());
        if (table && table->GetTable() && table->GetTable()->GetPlayerRack()->GetRackList().Count() > 0)
            return *table;
    }
}

void Touch(Application& application, QEvent::Type type, QPointF point) {
    const bool isDown = type != QEvent::MouseButtonRelease;
    QMouseEvent event(type, point, point, point, Qt::LeftButton, isDown ? Qt::LeftButton : Qt::NoButton,
                      Qt::NoModifier);
    QCoreApplication::sendEvent(&application.window, &event);
}

} // namespace

// Promised for one tile under the finger while the turn runs, at 1280 x 720: a median below 2.5 ms, and 99 of 100
// frames below 5 ms.
static void DragATile(benchmark::State& state) {
    Application& application = TheApplication();
    TableView& table = SitDown(application);
    for (int i = 0; i < 120; ++i)
        Pass(application); // until the tiles have been dealt
    std::vector<double> frames;
    const QPointF start = table.mapToScene(TableLayout::CornerOf(Index2D{3, 0}) + QPointF(40, 60));
    Touch(application, QEvent::MouseButtonPress, start);
    for (auto _ : state) {
        const auto step = static_cast<double>(frames.size() % 200);
        const double begin = CpuTime();
        Touch(application, QEvent::MouseMove, start + QPointF(step * 2, -step / 4));
        Draw(application);
        frames.push_back(CpuTime() - begin);
    }
    Touch(application, QEvent::MouseButtonRelease, start);
    state.counters["median ms"] = ShareOf(frames, 0.5);
    state.counters["99th ms"] = ShareOf(frames, 0.99);
}
BENCHMARK(DragATile)->Iterations(600);
