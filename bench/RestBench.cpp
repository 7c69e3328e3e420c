#include "Frames.h"
#include "engine/frame/FramePump.h"
#include "game/connection/GameService.h"
#include "game/lobby/RoomsManager.h"
#include "game/messages/LobbyMessages.h"
#include "screens/doors/Foyer.h"
#include "screens/lobby/LobbyController.h"
#include "screens/login/LoginController.h"
#include "screens/table/felt/TableView.h"

#include <benchmark/benchmark.h>

#include <QAbstractEventDispatcher>
#include <QEventLoop>

namespace {

constexpr auto length = 5s;

enum class Screen { Login, Menu, Lobby, Table, Wheel, Station };

std::shared_ptr<PanelView> ShowSample(Application& application, PanelName name) {
    auto panel = application.panels.Create(name);
    panel->Show();
    std::ranges::find(application.panels.Rows(), name, &PanelRow::name)->showSample(*panel);
    return panel;
}

// Returns the panel, which must be kept while the screen rests.
std::shared_ptr<PanelView> Open(Application& application, Screen screen) {
    const auto wait = [&](int frames) {
        for (int i = 0; i < frames; ++i)
            Pass(application);
    };
    if (screen == Screen::Login) {
        application.Start();
        wait(300);
        return nullptr;
    }
    if (screen == Screen::Wheel || screen == Screen::Station) {
        auto panel =
            ShowSample(application, screen == Screen::Wheel ? PanelName::SpinWheelView : PanelName::ExpressEventView);
        wait(300);
        return panel;
    }
    if (screen == Screen::Menu) {
        EnterTheMenu(application);
        return nullptr;
    }
    if (screen == Screen::Lobby) {
        EnterTheMenu(application);
        const Task<JoinRoomResponse> joined = application.client.game.Ask<JoinRoomResponse>(JoinRoomRequest{1});
        wait(10);
        const JoinRoomResponse room = joined.operator co_await().await_resume();
        Foyer::Instance().EnterLobby(
            Make<LobbyController>(application.client, room, *application.client.rooms.GetRoom(1)), [] { return true; });
        wait(300);
        return nullptr;
    }
    TableView& table = SitDown(application);
    while (!table.GetTable()->GetPlayerRack()->IsOnTurn())
        Pass(application);
    wait(120); // until no tile is flying
    return nullptr;
}

} // namespace

// A screen that nobody touches, at its real pace. Promised: in the menu fewer than 15 wake-ups a second, and below 0.2
// % of one core on the main thread, which also draws here and has the servers; on wheel and station at most 20 pictures
// a second. Something always moves on the login screen (the logo) and at the table (the turn's time).
static void Rest(benchmark::State& state, Screen screen) {
    Application& application = TheApplication();
    const auto panel = Open(application, screen);
    AnimationHand::Instance().LetGo();
    double frames = 0;
    double wakeUps = 0;
    QObject context;
    QObject::connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::awake, &context,
                     [&] { ++wakeUps; });
    QObject::connect(&application.window, &QQuickWindow::afterRendering, &context, [&] { ++frames; });
    double work = 0;
    double workOfMainThread = 0;
    for (auto _ : state) {
        const FramePump pump;
        QEventLoop loop;
        QTimer::singleShot(length, &loop, &QEventLoop::quit);
        const double begin = CpuTime();
        const double beginOfMainThread = ThreadTime();
        loop.exec();
        work += CpuTime() - begin;
        workOfMainThread += ThreadTime() - beginOfMainThread;
    }
    const double milliseconds = std::chrono::duration<double, std::milli>(length).count();
    state.counters["% of a core"] = work / milliseconds * 100;
    state.counters["% on the main thread"] = workOfMainThread / milliseconds * 100;
    state.counters["wake-ups a second"] = wakeUps / milliseconds * 1000;
    state.counters["MB"] = ResidentMegabytes();
    state.counters["pictures a second"] = frames / milliseconds * 1000;
}
BENCHMARK_CAPTURE(Rest, Login, Screen::Login)->Iterations(1);
BENCHMARK_CAPTURE(Rest, Menu, Screen::Menu)->Iterations(1);
BENCHMARK_CAPTURE(Rest, Lobby, Screen::Lobby)->Iterations(1);
BENCHMARK_CAPTURE(Rest, Table, Screen::Table)->Iterations(1);
BENCHMARK_CAPTURE(Rest, Wheel, Screen::Wheel)->Iterations(1);
BENCHMARK_CAPTURE(Rest, Station, Screen::Station)->Iterations(1);
