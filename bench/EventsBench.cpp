#include "Frames.h"
#include "engine/kit/WheelView.h"
#include "screens/express/ExpressView.h"
#include "screens/lobby/LobbyView.h"
#include "screens/tournament/TournamentLobbyView.h"
#include "sdk/core/Retire.h"

#include <benchmark/benchmark.h>

namespace {

std::shared_ptr<PanelView> PanelWithSample(Application& application, PanelName name) {
    auto panel = application.panels.Create(name);
    std::ranges::find(application.panels.Rows(), name, &PanelRow::name)->showSample(*panel);
    Settle();
    for (int i = 0; i < 50; ++i)
        Draw(application);
    return panel;
}

// Of the frames in which a wheel of cards turns.
double MedianOfTurning(Application& application, PanelName name) {
    auto panel = PanelWithSample(application, name);
    auto& wheel = *panel->findChild<WheelView*>();
    constexpr size_t framesOfTurn = 30;
    std::vector<double> frames;
    while (frames.size() < 600) {
        const double begin = CpuTime();
        if (frames.size() % framesOfTurn == 0)
            wheel.turn(frames.size() % (2 * framesOfTurn) == 0 ? 1 : -1);
        Draw(application);
        frames.push_back(CpuTime() - begin);
    }
    Retire(std::move(panel));
    Draw(application);
    return ShareOf(frames, 0.5);
}

} // namespace

// Promised: the wheel of four tournament rooms costs no more than that of the classic lobby.
static void TurnTheRooms(benchmark::State& state) {
    const auto name = state.range(0) == 0 ? PanelName::LobbyPanel : PanelName::TournamentLobbyView;
    for (auto _ : state)
        state.counters["median ms"] = MedianOfTurning(TheApplication(), name);
}
BENCHMARK(TurnTheRooms)->ArgName("tournament")->Arg(0)->Arg(1)->Iterations(1);

// The frame in which a passenger stakes and moves to the top of the list. Promised: with 50 passengers at most 1.5
// times as much as with ten, who fill the list.
static void StakeAtTheStation(benchmark::State& state) {
    Application& application = TheApplication();
    auto panel = PanelWithSample(application, PanelName::ExpressEventView);
    auto& view = *qobject_cast<ExpressView*>(panel.get());
    std::vector<PassengerRow> passengers;
    for (int64_t i = 0; i < state.range(0); ++i)
        passengers.push_back({QString::number(-3000 - i), "Passenger", "1.000", "", "playing"});
    for (int i = 0; i < 50; ++i) // until the pictures are read, beside the main thread
        Pass(application);
    constexpr int framesBetweenStakes = 10;
    std::vector<double> frames;
    for (auto _ : state) {
        std::ranges::rotate(passengers, passengers.end() - 1);
        passengers.front().Amount = QString::number(frames.size());
        const double begin = CpuTime();
        view.ShowPassengers({{"-7", "Mert", "5.000", "", "playing"}}, passengers);
        Draw(application);
        frames.push_back(CpuTime() - begin);
        for (int i = 0; i < framesBetweenStakes; ++i)
            Draw(application);
    }
    state.counters["median ms"] = ShareOf(frames, 0.5);
    Retire(std::move(panel));
    Draw(application);
}
BENCHMARK(StakeAtTheStation)->ArgName("passengers")->Arg(10)->Arg(50)->Iterations(100)->Repetitions(2);
