#include "game/table/TileSorter.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <numeric>
#include <random>

namespace {

std::vector<std::vector<TilePtr>> DealWithTwoOkeys(size_t hands) {
    std::mt19937 random(7);
    constexpr int32_t indicator = 20;
    std::vector<std::vector<TilePtr>> all;
    while (all.size() < hands) {
        std::vector<TilePtr> hand{Tile::Make(21, indicator), Tile::Make(73, indicator)};
        std::vector<int32_t> ids(Tile::TileCount);
        std::iota(ids.begin(), ids.end(), 0);
        std::shuffle(ids.begin(), ids.end(), random);
        for (const int32_t id : ids) {
            if (hand.size() < 22 && id != indicator && id != 21 && id != 73)
                hand.push_back(Tile::Make(id, indicator));
        }
        all.push_back(hand);
    }
    return all;
}

} // namespace

// Promised for 22 tiles with two okeys: the median below 0.3 ms, 99 of 100 below 1 ms.
static void SortAHandWithTwoOkeys(benchmark::State& state) {
    const auto hands = DealWithTwoOkeys(2000);
    std::vector<double> times;
    size_t next = 0;
    for (auto _ : state) {
        const auto begin = std::chrono::steady_clock::now();
        benchmark::DoNotOptimize(TileSorter::SortSeries(hands[next++ % hands.size()], 20, true));
        times.push_back(std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - begin).count());
    }
    std::ranges::sort(times);
    state.counters["median µs"] = times[times.size() / 2];
    state.counters["99 % µs"] = times[times.size() * 99 / 100];
    state.counters["worst µs"] = times.back();
}
BENCHMARK(SortAHandWithTwoOkeys);
