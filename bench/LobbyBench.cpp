#include "Frames.h"
#include "engine/kit/WheelView.h"
#include "screens/lobby/LobbyView.h"

#include <benchmark/benchmark.h>

namespace {

std::vector<TableStatus> ManyTables() {
    std::vector<TableStatus> tables(200);
    for (size_t i = 0; i < tables.size(); ++i) {
        TableStatus& table = tables[i];
        table.TableId = static_cast<int64_t>(i + 1);
        table.Bet = static_cast<int64_t>(1'000 * (1 + i % 9));
        table.MaxRound = static_cast<int32_t>(1 + i % 11);
        table.Team = i % 3 == 0;
        table.Inc = i % 2 == 0;
        table.Users.resize(4);
        for (size_t seat = 0; seat < i % 5; ++seat)
            table.Users[seat] = {QString::number(-int64_t(i * 4 + seat)), "Player " + QString::number(i)};
    }
    return tables;
}

} // namespace

// Promised for the wheel of 200 tables while it turns, at 1280 x 720: a median below 7 ms, and 99 of 100 frames below
// 12 ms.
static void TurnTheTables(benchmark::State& state) {
    Application& application = TheApplication();
    const auto panel = application.panels.Create(PanelName::LobbyPanel);
    auto& lobby = *qobject_cast<LobbyView*>(panel.get());
    lobby.SetUserName("Mert");
    lobby.OnTableStatusesUpdated(ManyTables(), false);
    for (int i = 0; i < 30; ++i)
        Draw(application);
    auto& wheel = *lobby.findChild<WheelView*>();
    constexpr size_t framesOfTurn = 30; // the wheel turns in all of them
    std::vector<double> frames;
    for (auto _ : state) {
        const double begin = CpuTime();
        if (frames.size() % framesOfTurn == 0)
            wheel.turn(1);
        Draw(application);
        frames.push_back(CpuTime() - begin);
    }
    state.counters["median ms"] = ShareOf(frames, 0.5);
    state.counters["99th ms"] = ShareOf(frames, 0.99);
}
BENCHMARK(TurnTheTables)->Iterations(2000);
