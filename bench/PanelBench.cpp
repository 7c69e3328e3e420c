#include "Frames.h"
#include "engine/popups/MessagePopup.h"
#include "sdk/core/Retire.h"

#include <benchmark/benchmark.h>

#include <QQmlComponent>
#include <QThread>

namespace {

struct Screen : ControllerOf<PanelView> {
    explicit Screen(const PanelRow& row) : row(row) {}
    PanelName Panel() const override { return row.name; }
    void OnViewLoaded() override { row.showSample(*view); }

    const PanelRow& row;
};

} // namespace

// From the request to the first picture with all that it shows, in CPU time. Promised: a popup below 10 ms, the first
// one below 30; a full screen below 25 ms, the first one below 60; and never more than 1.5 times its bare QML file.
static void OpenPanel(benchmark::State& state, PanelName name) {
    Application& application = TheApplication();
    application.KeepPictures();
    for (int i = 0; i < 50; ++i) { // the player logs in meanwhile
        QThread::msleep(10);
        QCoreApplication::processEvents();
    }
    const auto row = std::ranges::find(application.panels.Rows(), name, &PanelRow::name);
    std::vector<double> opened;
    std::vector<double> bare;
    for (auto _ : state) {
        const auto screen = std::make_shared<Screen>(*row);
        double begin = CpuTime();
        application.navigation.Open(screen);
        Draw(application);
        opened.push_back(CpuTime() - begin);
        screen->ForceToClose();
        Draw(application);

        begin = CpuTime();
        QQmlComponent component(&application.engine, row->file);
        const std::unique_ptr<QObject> item(component.create());
        application.stage.Place(*qobject_cast<QQuickItem*>(item.get()), Layer::UI, 0);
        row->showSample(*qobject_cast<PanelView*>(item.get()));
        Draw(application);
        bare.push_back(CpuTime() - begin);
    }
    state.counters["first ms"] = opened.front();
    std::ranges::sort(opened);
    std::ranges::sort(bare);
    state.counters["median ms"] = opened[opened.size() / 2];
    state.counters["times bare"] = opened[opened.size() / 2] / bare[bare.size() / 2];
}
BENCHMARK_CAPTURE(OpenPanel, Popup, PanelName::BasicPopupPanel)->Iterations(100);
BENCHMARK_CAPTURE(OpenPanel, Login, PanelName::LoginPanel)->Iterations(100);
BENCHMARK_CAPTURE(OpenPanel, Menu, PanelName::MainPanel)->Iterations(100);
BENCHMARK_CAPTURE(OpenPanel, Table, PanelName::BasicGamePanel)->Iterations(100);
BENCHMARK_CAPTURE(OpenPanel, TileTransition, PanelName::TileTransitionPanel)->Iterations(100);
