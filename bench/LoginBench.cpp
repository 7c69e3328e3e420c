#include "Frames.h"
#include "screens/doors/Foyer.h"
#include "screens/login/LoginController.h"
#include "screens/login/LoginView.h"

#include <benchmark/benchmark.h>

#include <QQmlComponent>

#include <filesystem>

namespace {

constexpr auto startedVariable = "OKEY_BENCH_START"; // what this process shows before it ends

// On the main thread: pictures are read beside it.
struct Cost {
    double work = 0;    // without drawing
    double longest = 0; // the longest frame, with drawing
};

template <class Condition> std::optional<Cost> DrawUntil(Application& application, Condition condition) {
    double drawing = 0;
    double drawingBegan = 0;
    const QObject context;
    QObject::connect(&application.window, &QQuickWindow::afterAnimating, &context,
                     [&] { drawingBegan = ThreadTime(); });
    QObject::connect(&application.window, &QQuickWindow::afterRendering, &context,
                     [&] { drawing += ThreadTime() - drawingBegan; });
    Cost cost;
    for (int frame = 0; frame < 2000; ++frame) {
        if (condition()) {
            cost.work -= drawing;
            return cost;
        }
        const double begin = ThreadTime();
        Settle();
        Draw(application);
        const double length = ThreadTime() - begin;
        cost.work += length;
        cost.longest = std::max(cost.longest, length);
    }
    return std::nullopt;
}

bool ShowLogin(Application& application) {
    application.Start();
    return DrawUntil(application, [&] { return LoginController::Instance().Opened().HasEnded(); }).has_value();
}

void ShowBareWindow() {
    int argc = 1;
    char name[] = "window";
    char* argv[] = {name, nullptr};
    const QGuiApplication gui(argc, argv);
    QQmlEngine engine;
    QQmlComponent component(&engine);
    component.setData("import QtQuick\nRectangle { width: 1280; height: 720 }", {});
    QQuickWindow window;
    window.resize(1280, 720);
    qobject_cast<QQuickItem*>(component.create())->setParentItem(window.contentItem());
    window.show();
    window.grabWindow();
}

double TimeToShow(const std::string& what) {
    const std::string self = std::filesystem::read_symlink("/proc/self/exe");
    const std::string command = "QT_QPA_PLATFORM=offscreen QT_QUICK_BACKEND=software " + std::string(startedVariable)
                                + '=' + what + " '" + self + "' --benchmark_filter=StartUp > /dev/null 2>&1";
    const auto begin = std::chrono::steady_clock::now();
    if (std::system(command.c_str()) != 0)
        return 0;
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
}

bool IsSettled(const Application& application) {
    return !application.tileTransition.IsActive() && !application.loading.IsActive();
}

bool MayLogIn(const Application& application) {
    const auto* view = Find<LoginView>(application.window.contentItem());
    return view && view->property("hasButtons").toBool() && IsSettled(application);
}

} // namespace

// From the start of the process to the login screen. Promised: below 400 ms. For comparison, a bare window with one
// rectangle.
static void StartUp(benchmark::State& state) {
    const QByteArray shown = qgetenv(startedVariable);
    if (shown == "window") {
        ShowBareWindow();
        std::_Exit(0);
    }
    if (shown == "login")
        std::_Exit(ShowLogin(TheApplication()) ? 0 : 1);
    std::vector<double> login;
    std::vector<double> window;
    for (auto _ : state) {
        login.push_back(TimeToShow("login"));
        window.push_back(TimeToShow("window"));
    }
    state.counters["login ms"] = ShareOf(login, 0.5);
    state.counters["bare window ms"] = ShareOf(window, 0.5);
}
BENCHMARK(StartUp)->Iterations(15);

// From the tap to the finished menu. Promised: at most 4 s on the frame clock, of which the bar takes 2; the first time
// below 1 s of CPU in all; below 150 ms without the drawing; no frame above 33 ms.
static void LogIn(benchmark::State& state) {
    Application& application = TheApplication();
    if (!LoginController::Instance().IsActive())
        application.Start();
    if (!DrawUntil(application, [&] { return MayLogIn(application); }))
        return state.SkipWithError("no login screen");
    std::vector<double> all;
    std::vector<double> work;
    std::vector<double> longest;
    std::vector<double> seconds;
    for (auto _ : state) {
        const auto tapped = application.clock.Now();
        const double begin = CpuTime();
        LoginController::Instance().LogIn(LoginType::Guest);
        const auto cost =
            DrawUntil(application, [&] { return Foyer::Instance().IsInMenu() && IsSettled(application); });
        if (!cost)
            return state.SkipWithError("no menu");
        all.push_back(CpuTime() - begin);
        seconds.push_back(std::chrono::duration<double>(application.clock.Now() - tapped).count());
        work.push_back(cost->work);
        longest.push_back(cost->longest);
        application.reconnection.Logout();
        if (!DrawUntil(application, [&] { return MayLogIn(application); }))
            return state.SkipWithError("no way back");
    }
    state.counters["seconds"] = ShareOf(seconds, 1);
    state.counters["first ms"] = all.front();
    state.counters["first work ms"] = work.front();
    state.counters["work ms"] = ShareOf(work, 0.5);
    state.counters["first longest frame ms"] = longest.front();
    state.counters["longest frame ms"] = ShareOf(longest, 0.5);
}
BENCHMARK(LogIn)->Iterations(10);

// Promised: 200 rounds leave nothing behind.
static void LogInAndOut(benchmark::State& state) {
    Application& application = TheApplication();
    if (!LoginController::Instance().IsActive())
        application.Start();
    if (!DrawUntil(application, [&] { return MayLogIn(application); }))
        return state.SkipWithError("no login screen");
    application.window.hide();
    HeapGrowth heap;
    for (auto _ : state) {
        LoginController::Instance().LogIn(LoginType::Guest);
        if (!PassUntil(application, [&] { return Foyer::Instance().IsInMenu() && IsSettled(application); }))
            return state.SkipWithError("no menu");
        application.reconnection.Logout();
        if (!PassUntil(application, [&] { return MayLogIn(application); }))
            return state.SkipWithError("no way back");
        ForgetWhatWasSent(application);
        heap.Measure();
    }
    state.counters["grown kB a round"] = heap.KilobytesATime();
}
BENCHMARK(LogInAndOut)->Iterations(200);
