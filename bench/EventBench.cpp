#include "sdk/core/Event.h"

#include <benchmark/benchmark.h>

// Promised: below 0.3 µs and without an allocation.
static void EventWithTenSubscribers(benchmark::State& state) {
    Event<int> event;
    int sum = 0;
    Lifetime lifetime;
    for (int i = 0; i < 10; ++i)
        event.Subscribe(lifetime, [&sum](int number) { sum += number; });
    for (auto _ : state)
        event.Raise(1);
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(EventWithTenSubscribers);
