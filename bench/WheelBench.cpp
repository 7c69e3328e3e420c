#include "Frames.h"
#include "screens/wheel/SpinWheelView.h"
#include "sdk/core/Retire.h"

#include <benchmark/benchmark.h>

// A frame of the turning wheel, in CPU time. Promised: at most 1.5 times as much with its amounts as without them,
// because disc and texts turn as one picture.
static void TurnWheel(benchmark::State& state) {
    Application& application = TheApplication();
    auto panel = application.panels.Create(PanelName::SpinWheelView);
    std::ranges::find(application.panels.Rows(), PanelName::SpinWheelView, &PanelRow::name)->showSample(*panel);
    auto& view = *qobject_cast<SpinWheelView*>(panel.get());
    if (state.range(0) == 0)
        view.Change([](SpinWheelScene& scene) { std::ranges::fill(scene.Slices, ""); });
    for (int i = 0; i < 50; ++i)
        Draw(application);
    view.Turn(7);
    std::vector<double> frames;
    for (auto _ : state) {
        const double begin = CpuTime();
        Draw(application);
        frames.push_back(CpuTime() - begin);
    }
    state.counters["median ms"] = ShareOf(frames, 0.5);
    Retire(std::move(panel));
    Draw(application);
}
BENCHMARK(TurnWheel)->ArgName("texts")->Arg(0)->Arg(1)->Iterations(300);
