#include "Frames.h"
#include "screens/doors/LessonVisit.h"
#include "screens/tutorial/LessonEndPopup.h"
#include "window/LiveObjects.h"
#include "window/Pupil.h"

#include <benchmark/benchmark.h>

namespace {

bool IsAtItsEnd(Application& application) { return Find<LessonEndView>(application.window.contentItem()); }

void PassHalfASecond(Application& application) {
    for (int frame = 0; frame < 30; ++frame)
        Pass(application);
}

void Begin(Application& application, LessonKind lesson) {
    Visits::Open(LessonVisit{lesson});
    PassHalfASecond(application);
}

void Leave(Application& application) {
    application.navigation.CloseAll();
    PassHalfASecond(application);
}

} // namespace

// Lessons that are left on any page. Promised: they leave nothing behind, "objects" is 0.
static void LeaveALesson(benchmark::State& state) {
    Application& application = TheApplication();
    const LiveObjects objects;
    std::minstd_rand random{5};
    std::vector<int> left;
    for (auto _ : state) {
        Begin(application, static_cast<LessonKind>(random() % 3));
        Pupil pupil(application.window);
        for (auto steps = random() % 40; steps > 0 && !IsAtItsEnd(application); --steps) {
            pupil.Follow();
            PassHalfASecond(application);
        }
        Leave(application);
        left.push_back(LiveObjects::Count());
    }
    // The first lessons fill the caches.
    const auto middle = left.begin() + std::ssize(left) / 2;
    state.counters["objects"] = *std::min_element(middle, left.end()) - *std::min_element(left.begin() + 3, middle);
}
BENCHMARK(LeaveALesson)->Iterations(50);

// The lesson comes to its end even if the player tries anything else before each right move.
static void MisplayALesson(benchmark::State& state, LessonKind lesson) {
    Application& application = TheApplication();
    Pupil pupil(application.window);
    for (auto _ : state) {
        Begin(application, lesson);
        for (int step = 0; step < 400 && !IsAtItsEnd(application); ++step) {
            for (int i = 0; i < 4 && !IsAtItsEnd(application); ++i) {
                pupil.BeRestless();
                PassHalfASecond(application);
            }
            if (!IsAtItsEnd(application))
                pupil.Follow();
            PassHalfASecond(application);
        }
        if (!IsAtItsEnd(application))
            return state.SkipWithError("It is stuck");
        Leave(application);
    }
}
BENCHMARK_CAPTURE(MisplayALesson, FirstGame, LessonKind::FirstGame)->Iterations(100);
BENCHMARK_CAPTURE(MisplayALesson, Risky, LessonKind::Risky)->Iterations(100);
BENCHMARK_CAPTURE(MisplayALesson, Tournament, LessonKind::Tournament)->Iterations(100);
