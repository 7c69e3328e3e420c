#include "Frames.h"
#include "screens/table/talk/TableTalkView.h"

#include <benchmark/benchmark.h>

// The chat opens, and takes one more line. Promised: after 1,000 lines at most 1.5 times the time of 10.
static void OpenTheChat(benchmark::State& state) {
    Application& application = TheApplication();
    const auto panel = application.panels.Create(PanelName::TableTalkView);
    auto& talk = *qobject_cast<TableTalkView*>(panel.get());
    talk.SetTable(nullptr, {"chat", "spectators"}, false);
    std::vector<ChatLine> lines;
    while (std::ssize(lines) < state.range(0)) { // one by one, as they arrive while the panel is closed
        lines.push_back({.SenderId = "-900001", .Name = "Burak", .Seat = 3, .Text = "Hayırlı oyunlar!"});
        talk.AddLine(lines.back());
        Draw(application);
    }
    constexpr int framesOfSlide = 20;
    std::vector<double> times;
    for (auto _ : state) {
        const double begin = CpuTime();
        talk.SetOpen(true);
        for (int frame = 0; frame < framesOfSlide; ++frame)
            Pass(application);
        talk.AddLine(lines.front());
        Pass(application);
        times.push_back(CpuTime() - begin);
        talk.SetLines(lines); // resets the list for the next try
        talk.SetOpen(false);
        for (int frame = 0; frame < framesOfSlide; ++frame)
            Draw(application);
    }
    state.counters["first ms"] = times.front();
    state.counters["median ms"] = ShareOf(times, 0.5);
}
BENCHMARK(OpenTheChat)->Arg(10)->Arg(1'000)->Iterations(50);
