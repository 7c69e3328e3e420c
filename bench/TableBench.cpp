#include "Frames.h"
#include "screens/table/felt/TableLayout.h"
#include "screens/table/felt/TableView.h"
#include "screens/table/felt/TileView.h"
#include "screens/table/rounds/LevelUpPopup.h"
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

} // namespace

// From the join answer to a table that can be touched, in CPU time. Promised: below 150 ms, the first one too, and no
// frame above 50 ms.
static void OpenATable(benchmark::State& state) {
    Application& application = TheApplication();
    SitDown(application); // the menu has been loaded by then
    std::vector<double> opened;
    double longest = 0;
    for (auto _ : state) {
        application.client.game.Send(LeaveTableRequest{true});
        while (FindTable(application))
            Pass(application);
        for (int i = 0; i < 120; ++i)
            Pass(application);
        bool isAnswered = false;
        Lifetime lifetime;
        application.client.game.On<JoinTableResponse>(lifetime, [&](const JoinTableResponse&) { isAnswered = true; });
        application.client.game.Send(PlayNowRequest());
        double sum = 0;
        while (!isAnswered) { // heard once the table stands
            const double begin = ThreadTime();
            Pass(application);
            const double frame = ThreadTime() - begin;
            sum += FindTable(application) ? frame : 0;
            longest = std::max(longest, frame);
        }
        opened.push_back(sum);
    }
    state.counters["median ms"] = ShareOf(opened, 0.5);
    state.counters["longest frame ms"] = longest;
}
BENCHMARK(OpenATable)->Iterations(20);

// A round of the player and three computer players, shown but not drawn. No tile may be lost or left over, and the
// hundredth game takes no more memory than the tenth. Takes some minutes: `--benchmark_filter=-PlayARound` leaves it
// out.
static void PlayARound(benchmark::State& state) {
    Application& application = TheApplication();
    SitDown(application);
    double rounds = 0;
    Lifetime lifetime;
    application.client.game.On<RoundOverResponse>(lifetime, [&](const RoundOverResponse&) { ++rounds; });
    double wrong = 0;
    constexpr double warmUp = 50;
    double memory = 0;
    application.window.hide();
    for (auto _ : state) {
        if (rounds == warmUp)
            memory = HeapKilobytes();
        const double before = rounds;
        while (rounds == before) {
            Settle();
            Advance(application, 100ms);
            if (auto* levelUp = Find<LevelUpView>(application.window.contentItem()))
                levelUp->collect();
            TableView* view = FindTable(application);
            if (!view || !view->GetTable())
                continue;
            Table& table = *view->GetTable();
            AutoPlayer::PlayOn(table);
            Advance(application, 16ms);
            wrong += Count<TileView>(view) == TableLayout().PlaceAll(table).size() ? 0 : 1;
        }
    }
    Show(application);
    state.counters["MB"] = ResidentMegabytes();
    state.counters["wrong tiles"] = wrong;
    state.counters["grown kB a round"] = (HeapKilobytes() - memory) / (rounds - warmUp);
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
    const RackList& hand = table.GetTable()->GetPlayerRack()->GetRackList();
    const QPointF start =
        table.mapToScene(TableLayout::CornerOf(*hand.Find(hand.GetTiles().front())) + QPointF(40, 60));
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
