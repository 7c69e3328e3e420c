#include "Frames.h"
#include "screens/doors/Foyer.h"
#include "screens/hud/HudView.h"
#include "screens/menu/MainController.h"
#include "screens/table/felt/TableView.h"
#include "standin/game/AutoPlayer.h"

#include <benchmark/benchmark.h>

namespace {

bool IsInMenu(Application& application) {
    return Foyer::Instance().IsInMenu() && !FindTable(application) && !application.transition.IsActive()
           && !application.loading.IsActive();
}

// Without those of menu and HUD, whose cards and signs come and go.
size_t CountItems(Application& application) {
    QQuickItem& all = *application.window.contentItem();
    return Count<QQuickItem>(&all) - Count<QQuickItem>(Find<MainView>(&all)) - Count<QQuickItem>(Find<HudView>(&all));
}

} // namespace

// Whole games one after another, from menu to menu. Promised: no game leaves anything behind.
static void PlayAGame(benchmark::State& state) {
    Application& application = TheApplication();
    SitDown(application);
    application.client.game.Send(LeaveTableRequest{true});
    application.window.hide();
    if (!PassUntil(application, [&] { return IsInMenu(application); }))
        return state.SkipWithError("no menu");
    bool hasResult = false;
    Lifetime lifetime;
    application.client.game.On<GameResultResponse>(lifetime, [&](const GameResultResponse&) { hasResult = true; });
    HeapGrowth heap;
    size_t items = 0;
    for (auto _ : state) {
        hasResult = false;
        application.client.game.Send(PlayNowRequest());
        const bool isPlayed = PassUntil(application, [&] {
            if (TableView* view = FindTable(application); view && view->GetTable())
                AutoPlayer::PlayOn(*view->GetTable());
            return hasResult;
        });
        application.client.game.Send(LeaveTableRequest{false});
        if (!isPlayed || !PassUntil(application, [&] { return IsInMenu(application); }))
            return state.SkipWithError("a game without an end");
        ForgetWhatWasSent(application);
        heap.Measure();
        if (items == 0)
            items = CountItems(application);
    }
    state.counters["items left over"] = static_cast<double>(CountItems(application)) - static_cast<double>(items);
    state.counters["grown kB a game"] = heap.KilobytesATime();
}
BENCHMARK(PlayAGame)->Iterations(100);
