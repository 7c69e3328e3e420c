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

#include <QEventLoop>

namespace {

constexpr auto length = 5s;

enum class Screen { Login, Menu, Lobby, Table };

void Open(Application& application, Screen screen) {
    const auto wait = [&](int frames) {
        for (int i = 0; i < frames; ++i)
            Pass(application);
    };
    if (screen == Screen::Login) {
        application.Start();
        return wait(300);
    }
    if (screen == Screen::Menu)
        return EnterTheMenu(application);
    if (screen == Screen::Lobby) {
        EnterTheMenu(application);
        const Task<JoinRoomResponse> joined = application.client.game.Ask<JoinRoomResponse>(JoinRoomRequest{1});
        wait(10);
        const JoinRoomResponse room = joined.operator co_await().await_resume();
        Foyer::Instance().EnterLobby(
            Make<LobbyController>(application.client, room, *application.client.rooms.GetRoom(1)), [] { return true; });
        return wait(300);
    }
    TableView& table = SitDown(application);
    while (!table.GetTable()->GetPlayerRack()->IsOnTurn())
        Pass(application);
    wait(120); // until no tile flies any more
}

} // namespace

// A screen that nobody touches, at its real pace. Promised: below 2 % of one core where nothing moves. On the login
// screen the logo breathes, at the table the turn runs.
static void Rest(benchmark::State& state, Screen screen) {
    Application& application = TheApplication();
    Open(application, screen);
    AnimationHand::Instance().uninstall();
    double frames = 0;
    QObject context;
    QObject::connect(&application.window, &QQuickWindow::afterRendering, &context, [&] { ++frames; });
    double work = 0;
    for (auto _ : state) {
        const FramePump pump;
        QEventLoop loop;
        QTimer::singleShot(length, &loop, &QEventLoop::quit);
        const double begin = CpuTime();
        loop.exec();
        work += CpuTime() - begin;
    }
    AnimationHand::Instance().install();
    state.counters["% of a core"] = work / std::chrono::duration<double, std::milli>(length).count() * 100;
    state.counters["MB"] = ResidentMegabytes();
    state.counters["pictures a second"] = frames / std::chrono::duration<double>(length).count();
}
BENCHMARK_CAPTURE(Rest, Login, Screen::Login)->Iterations(1);
BENCHMARK_CAPTURE(Rest, Menu, Screen::Menu)->Iterations(1);
BENCHMARK_CAPTURE(Rest, Lobby, Screen::Lobby)->Iterations(1);
BENCHMARK_CAPTURE(Rest, Table, Screen::Table)->Iterations(1);
