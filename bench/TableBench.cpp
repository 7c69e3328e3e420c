#include "BareCopy.h"
#include "Frames.h"
#include "game/messages/RiskyMessages.h"
#include "screens/doors/ModeCard.h"
#include "screens/table/felt/TableLayout.h"
#include "screens/table/felt/TableView.h"
#include "screens/table/felt/TileView.h"
#include "screens/table/rounds/LevelUpPopup.h"
#include "standin/desks/RiskyDesk.h"
#include "standin/game/AutoPlayer.h"
#include "window/Items.h"

#include <benchmark/benchmark.h>

#include <QMouseEvent>

namespace {

void Touch(Application& application, QEvent::Type type, QPointF point) {
    const bool isDown = type != QEvent::MouseButtonRelease;
    QMouseEvent event(type, point, point, point, Qt::LeftButton, isDown ? Qt::LeftButton : Qt::NoButton,
                      Qt::NoModifier);
    QCoreApplication::sendEvent(&application.window, &event);
}

// The middle of the first tile of the hand.
QPointF FirstTile(const TableView& table) {
    const RackList& hand = table.GetTable()->GetPlayerRack()->GetRackList();
    return table.mapToScene(table.Layout().CornerOf(*hand.Find(hand.GetTiles().front())) + QPointF(40, 60));
}

// Plays until it is the player's turn and many sets lie on the board.
TableView& PlayUntilTheBoardIsFull(Application& application) {
    constexpr size_t manySets = 8;
    SitDown(application);
    for (;;) {
        Settle();
        Advance(application, 100ms);
        if (auto* levelUp = Find<LevelUpView>(application.window.contentItem()))
            Q_EMIT levelUp->collectPressed();
        TableView* view = FindTable(application);
        if (!view || !view->GetTable() || !view->GetTable()->GetPlayerRack()->IsOnTurn())
            continue;
        if (view->GetTable()->GetGrid().GetSets().size() >= manySets)
            return *view;
        AutoPlayer::PlayOn(*view->GetTable());
    }
}

} // namespace

// From the server's "joined" to a table that can be touched, in CPU time, from the menu or the lobby of Risky, and with
// all parts of a table. Promised: below 150 ms, also for the first table, and no frame above 50 ms.
static void OpenATable(benchmark::State& state, bool isRisky) {
    Application& application = TheApplication();
    EnterTheMenu(application);
    if (isRisky)
        ModeCards::Instance().Find(MenuItemType::Risky)->Enter();
    for (int i = 0; i < 120; ++i)
        Pass(application);
    std::vector<double> opened;
    std::vector<double> longest;
    for (auto _ : state) {
        bool isAnswered = false;
        Lifetime lifetime;
        application.client.game.On<JoinTableResponse>(lifetime, [&](const JoinTableResponse&) { isAnswered = true; });
        if (isRisky)
            application.client.game.Send(RiskyPlayNowRequest{RiskyDesk::AnyRisky});
        else
            application.client.game.Send(PlayNowRequest());
        double sum = 0;
        longest.push_back(0);
        while (!isAnswered) { // set once the table stands
            const double begin = ThreadTime();
            Pass(application);
            const double frame = ThreadTime() - begin;
            sum += FindTable(application) ? frame : 0;
            longest.back() = std::max(longest.back(), frame);
        }
        opened.push_back(sum);
        application.client.game.Send(LeaveTableRequest{true});
        while (FindTable(application))
            Pass(application);
        for (int i = 0; i < 120; ++i)
            Pass(application);
    }
    state.counters["first ms"] = opened.front();
    state.counters["median ms"] = ShareOf(opened, 0.5);
    state.counters["first longest frame ms"] = longest.front();
    state.counters["longest frame ms"] = ShareOf(longest, 0.5);
}
BENCHMARK_CAPTURE(OpenATable, Classic, false)->Iterations(20);
BENCHMARK_CAPTURE(OpenATable, Risky, true)->Iterations(20);

// A round of the player and three computer players, shown but not drawn. Promised: no tile is lost or left over, and
// the hundredth game takes no more memory than the tenth. This takes some minutes: `--benchmark_filter=-PlayARound`
// leaves it out.
static void PlayARound(benchmark::State& state) {
    Application& application = TheApplication();
    SitDown(application);
    double rounds = 0;
    Lifetime lifetime;
    application.client.game.On<RoundOverResponse>(lifetime, [&](const RoundOverResponse&) { ++rounds; });
    double wrong = 0;
    HeapGrowth heap;
    application.window.hide();
    for (auto _ : state) {
        ForgetWhatWasSent(application);
        heap.Measure();
        const double before = rounds;
        while (rounds == before) {
            Settle();
            Advance(application, 100ms);
            if (auto* levelUp = Find<LevelUpView>(application.window.contentItem()))
                Q_EMIT levelUp->collectPressed();
            TableView* view = FindTable(application);
            if (!view || !view->GetTable())
                continue;
            Table& table = *view->GetTable();
            AutoPlayer::PlayOn(table);
            Advance(application, 16ms);
            const bool isOver = table.GetRound() == 0; // just cleared: the view follows with the next frame
            wrong += isOver || Count<TileView>(view) == TableLayout().PlaceAll(table).size() ? 0 : 1;
        }
    }
    state.counters["MB"] = ResidentMegabytes();
    state.counters["wrong tiles"] = wrong;
    state.counters["grown kB a round"] = heap.KilobytesATime();
}
BENCHMARK(PlayARound)->Iterations(1000);

// Promised while twelve tiles fly: a median below 5 ms, and 99 of 100 frames below 10 ms.
static void SortTheHand(benchmark::State& state) {
    Application& application = TheApplication();
    TableView& table = SitDown(application);
    for (int i = 0; i < 120; ++i)
        Pass(application);
    std::vector<double> frames;
    for (auto _ : state) {
        if (frames.size() % 12 == 0)
            table.sortRuns();
        else if (frames.size() % 12 == 6)
            table.sortPairs();
        const double begin = CpuTime();
        Draw(application);
        frames.push_back(CpuTime() - begin);
    }
    state.counters["median ms"] = ShareOf(frames, 0.5);
    state.counters["99th ms"] = ShareOf(frames, 0.99);
}
BENCHMARK(SortTheHand)->Iterations(600);

// Promised for one tile under the finger while the turn runs, at 1280 x 720: a median below 2.5 ms, and 99 of 100
// frames below 5 ms.
static void DragATile(benchmark::State& state) {
    Application& application = TheApplication();
    TableView& table = SitDown(application);
    for (int i = 0; i < 120; ++i)
        Pass(application); // until the tiles have been dealt
    std::vector<double> frames;
    const QPointF start = FirstTile(table);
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

// A full table with a tile under the finger, while all of it is drawn anew. Promised: at most 1.5 times the cost of its
// bare pictures.
static void DrawAFullTable(benchmark::State& state) {
    Application& application = TheApplication();
    TableView& table = PlayUntilTheBoardIsFull(application);
    for (int i = 0; i < 120; ++i)
        Pass(application);
    const QPointF start = FirstTile(table);
    Touch(application, QEvent::MouseButtonPress, start);
    QQuickItem& screen = *application.window.contentItem();
    QQmlComponent component(&application.engine);
    component.setData("import QtQuick\nRectangle { width: 1280; height: 720; z: 1000 }", {});
    const std::unique_ptr<QObject> haze(component.create()); // whenever it changes, Qt draws everything below it
    qobject_cast<QQuickItem*>(haze.get())->setParentItem(&screen);
    const auto drag = [&](const auto& move) {
        std::vector<double> frames;
        for (int step = 0; step < 200; ++step) {
            haze->setProperty("color", QColor(0, 0, 0, 1 + step % 2));
            const double begin = CpuTime();
            move(QPointF(step % 100 * 4, -step % 100));
            frames.push_back(CpuTime() - begin);
        }
        return ShareOf(frames, 0.5);
    };
    for (auto _ : state) {
        const double played = drag([&](QPointF way) {
            Touch(application, QEvent::MouseMove, start + way);
            Draw(application);
        });
        const auto tiles = FindAll<TileView>(&table);
        const auto held = std::ranges::find_if(tiles, [](const TileView* tile) { return tile->Looks().isHeld; });
        if (held == tiles.end())
            return state.SkipWithError("no tile under the finger");
        QQuickItem& canvas = *screen.childItems().front();
        BareCopy copy(application.engine, canvas, **held);
        canvas.setVisible(false);
        const QPointF place = copy.Moving().position();
        const double bare = drag([&](QPointF way) {
            copy.Moving().setPosition(place + way);
            QEvent request(QEvent::UpdateRequest);
            QCoreApplication::sendEvent(&application.window, &request);
        });
        state.counters["frame ms"] = played;
        state.counters["times its pictures"] = played / bare;
    }
}
BENCHMARK(DrawAFullTable)->Iterations(1);
