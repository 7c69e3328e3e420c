#include "Frames.h"
#include "engine/popups/MessagePopup.h"
#include "screens/store/StoreView.h"
#include "sdk/core/Retire.h"

#include <benchmark/benchmark.h>

#include <QThread>

namespace {

struct SampleScreen : ControllerOf<PanelView> {
    explicit SampleScreen(const PanelRow& row) : row(row) {}
    PanelName Panel() const override { return row.name; }
    void OnViewLoaded() override { ShowSample(); }
    void ShowSample() { row.showSample(*view); }

    const PanelRow& row;
};

} // namespace

// From the request to the first picture, in CPU time of the main thread: what the player waits for. Large pictures are
// read beside it. Promised: a popup below 10 ms, the first one below 30; a full screen below 25 ms, the first one below
// 60. The first wheel and the first fortune teller take at most 1.3 times as long as the first table.
static void OpenPanel(benchmark::State& state, PanelName name) {
    Application& application = TheApplication();
    application.Start();
    for (int i = 0; i < 50; ++i) { // the player looks at the login screen, and large pictures are read meanwhile
        QThread::msleep(10);
        Pass(application);
    }
    const auto row = std::ranges::find(application.panels.Rows(), name, &PanelRow::name);
    std::vector<double> opened;
    for (auto _ : state) {
        const auto screen = std::make_shared<SampleScreen>(*row);
        const double begin = ThreadTime();
        application.navigation.Open(screen);
        Draw(application);
        opened.push_back(ThreadTime() - begin);
        screen->ForceToClose();
        Draw(application);
    }
    state.counters["first ms"] = opened.front();
    state.counters["median ms"] = ShareOf(opened, 0.5);
}
BENCHMARK_CAPTURE(OpenPanel, Popup, PanelName::BasicPopupPanel)->Iterations(100);
BENCHMARK_CAPTURE(OpenPanel, Login, PanelName::LoginPanel)->Iterations(100);
BENCHMARK_CAPTURE(OpenPanel, Menu, PanelName::MainPanel)->Iterations(100);
BENCHMARK_CAPTURE(OpenPanel, Table, PanelName::BasicGamePanel)->Iterations(100);
BENCHMARK_CAPTURE(OpenPanel, TileTransition, PanelName::TileTransitionPanel)->Iterations(100);
BENCHMARK_CAPTURE(OpenPanel, League, PanelName::LeagueView)->Iterations(100);
BENCHMARK_CAPTURE(OpenPanel, Wheel, PanelName::SpinWheelView)->Iterations(100);
BENCHMARK_CAPTURE(OpenPanel, FortuneTeller, PanelName::FortuneTellerView)->Iterations(100);

// Opens the store again, with another tab each time. Promised: below 50 ms each.
static void VisitStore(benchmark::State& state) {
    Application& application = TheApplication();
    application.Start();
    for (int i = 0; i < 50; ++i) { // large pictures are read meanwhile
        QThread::msleep(10);
        Pass(application);
    }
    const auto row = std::ranges::find(application.panels.Rows(), PanelName::StorePanel, &PanelRow::name);
    std::vector<double> opened;
    std::vector<double> changed;
    for (auto _ : state) {
        const auto screen = std::make_shared<SampleScreen>(*row);
        const double begin = CpuTime();
        application.navigation.Open(screen);
        Draw(application);
        opened.push_back(CpuTime() - begin);
        StoreView& view = *Find<StoreView>(application.window.contentItem());
        const auto change = [&](auto show) {
            const double before = CpuTime();
            show();
            Draw(application);
            changed.push_back(CpuTime() - before);
        };
        change([&] { view.ShowPackage({}); });
        change([&] { screen->ShowSample(); });
        change([&] { view.ShowBrand(StoreSection::Pepsi, "", false); });
        change([&] { screen->ShowSample(); });
        screen->ForceToClose();
        Draw(application);
    }
    state.counters["opened ms"] = ShareOf(opened, 0.5);
    state.counters["tab ms"] = ShareOf(changed, 1);
}
BENCHMARK(VisitStore)->Iterations(50);
