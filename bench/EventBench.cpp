#include "sdk/analytics/AnalyticsService.h"
#include "sdk/core/Event.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

namespace {

size_t allocations = 0;

} // namespace

void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

// Promised: below 0.3 µs and without an allocation. For comparison, the cost of the ten calls alone.
static void EventWithTenSubscribers(benchmark::State& state) {
    Event<int> event;
    int sum = 0;
    Lifetime lifetime;
    for (int i = 0; i < 10; ++i)
        event.Subscribe(lifetime, [&sum](int number) { sum += number; });
    const size_t before = allocations;
    for (auto _ : state)
        event.Raise(1);
    state.counters["allocations"] = static_cast<double>(allocations - before);
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(EventWithTenSubscribers);

static void TenPlainCalls(benchmark::State& state) {
    int sum = 0;
    const std::vector<std::function<void(int)>> handlers(10, [&sum](int number) { sum += number; });
    for (auto _ : state) {
        for (const auto& handler : handlers)
            handler(1);
    }
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(TenPlainCalls);

// Promised: what the analytics engine does in a frame takes at most five times as long as the event above, and
// allocates nothing once the phase is known.
static void AnalyticsInAFrame(benchmark::State& state) {
    struct Silent : TrackServiceBase {
        TrackResult LogEvent(const TrackRecord&) override { return {}; }
    };
    FrameClock clock;
    Preferences preferences;
    const DeviceInfo device(preferences, "okey", "1.0.0");
    Silent track;
    AnalyticsService engine({}, track, preferences, device);
    engine.OnAppStarted();
    engine.DoTrackFrameTime(16);
    const size_t before = allocations;
    for (auto _ : state) {
        engine.DoTrackFrameTime(16);
        engine.OnHeartBeat();
    }
    state.counters["allocations"] = static_cast<double>(allocations - before);
}
BENCHMARK(AnalyticsInAFrame);
