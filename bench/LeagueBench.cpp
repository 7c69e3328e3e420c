#include "Frames.h"
#include "screens/leagues/LeagueView.h"
#include "sdk/core/Retire.h"

#include <benchmark/benchmark.h>

// From the answer of the service to the first picture, in CPU time. Promised: 1,000 players take at most twice as long
// as 20, because only the rows in sight exist.
static void OpenRanking(benchmark::State& state) {
    Application& application = TheApplication();
    LeagueDetailsModel league = LeagueRows::Sample();
    std::vector<LeagueUser>& players = league.Current.list;
    players.resize(static_cast<size_t>(state.range(0)), players.back());
    std::vector<double> opened;
    for (auto _ : state) {
        auto panel = application.panels.Create(PanelName::LeagueView);
        const double begin = CpuTime();
        qobject_cast<LeagueView*>(panel.get())->Show(league, "-14");
        Draw(application);
        Draw(application); // scrolled to the player
        opened.push_back(CpuTime() - begin);
        Retire(std::move(panel));
        Draw(application);
    }
    state.counters["median ms"] = ShareOf(opened, 0.5);
}
BENCHMARK(OpenRanking)->Arg(20)->Arg(1'000)->Iterations(50);
