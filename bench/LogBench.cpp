#include "sdk/core/logging/Log.h"

#include <benchmark/benchmark.h>

// Promised: below 20 ns.
static void LogLineBelowItsLevel(benchmark::State& state) {
    int attempt = 0;
    for (auto _ : state)
        Log<benchmark::State>::Debug("Retry {0} of {1}", ++attempt, "many");
}
BENCHMARK(LogLineBelowItsLevel);
