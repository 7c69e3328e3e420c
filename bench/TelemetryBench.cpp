#include "sdk/core/storage/Preferences.h"
#include "sdk/platform/network/NetStatus.h"
#include "sdk/platform/service/ServiceClient.h"
#include "sdk/telemetry/BatchedTrackService.h"

#include <benchmark/benchmark.h>

#include <QTemporaryDir>

namespace {

struct Device {
    FrameClock clock;
    QTemporaryDir folder;
    Preferences preferences;
    DeviceInfo device{preferences, "okey", "1.0.0"};
    WebClient web;
    ServiceClient client{web, {.CorvaneAppId = "1", .CorvaneServiceUrl = "http://127.0.0.1:9/"}, device.ClientId};
    ReachabilityNetStatus network{{}};
    TrackServiceJson requests{client, device};
    TrackAppLoadIdProvider loads{preferences, client, device, "1.0.0"};
    BatchedTrackService track{requests, client, network, loads, {.FloodTime = 0ms}, folder.path()};

    void Report() { track.Log(TrackCount{.Counter = "play_now", .Taxonomy = {.Kingdom = "click", .Genus = "5:3:1"}}); }
};

} // namespace

// Promised: a report costs at most 1.5 times as much when its lane is full as when it is empty.
static void ReportIntoALane(benchmark::State& state) {
    Device device;
    for (int64_t i = 0; i < state.range(0); ++i)
        device.Report();
    for (auto _ : state)
        device.Report();
}
BENCHMARK(ReportIntoALane)->ArgName("waiting")->Arg(0)->Arg(10'000)->Iterations(5'000);

// Promised: no frame takes longer than 2 ms when 10,000 records of earlier runs come back.
static void RecordsComeBack(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        const auto device = std::make_unique<Device>();
        for (int i = 0; i < 10'000; ++i)
            device->Report();
        BatchedTrackService later(device->requests, device->client, device->network, device->loads, {.FloodTime = 0ms},
                                  device->folder.path());
        state.ResumeTiming();
        double longest = 0;
        for (int frame = 0; frame < 300; ++frame) {
            const auto begin = std::chrono::steady_clock::now();
            device->clock.Advance(16ms);
            const std::chrono::duration<double, std::milli> length = std::chrono::steady_clock::now() - begin;
            longest = std::max(longest, length.count());
        }
        state.counters["longest_ms"] = longest;
    }
}
BENCHMARK(RecordsComeBack)->Iterations(1);
