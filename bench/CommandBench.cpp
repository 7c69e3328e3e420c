#include "game/foundation/commands/CommandExecutor.h"
#include "sdk/core/FrameClock.h"

#include <benchmark/benchmark.h>

// Commands that complete at once run in one frame, however many there are, and the stack does not grow. Promised: with
// a hundred times as many, more than any cache holds, each costs at most twice as much.
static void CommandsInOneFrame(benchmark::State& state) {
    const std::unique_ptr<FrameClock> own(FrameClock::Find() ? nullptr : new FrameClock);
    CommandExecutor executor;
    executor.SeedEachFrame();
    int64_t count = 0;
    for (auto _ : state) {
        for (int64_t i = 0; i < state.range(0); ++i)
            executor.Enqueue(std::make_shared<QueueableActionCommand>([&count] { ++count; }));
        FrameClock::Instance().Advance(16ms);
        if (!executor.IsQueueEmpty())
            state.SkipWithError("The queue is not empty after the frame");
    }
    state.SetItemsProcessed(count);
}
BENCHMARK(CommandsInOneFrame)->Arg(1'000)->Arg(100'000)->Unit(benchmark::kMillisecond);
