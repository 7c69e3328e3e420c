#include "Frames.h"
#include "sdk/platform/network/NetStatus.h"
#include "sdk/platform/service/ServiceClient.h"
#include "sdk/telemetry/BatchedTrackService.h"

#include <benchmark/benchmark.h>

#include <QTemporaryDir>

namespace {

// A second device beside the game's own, on the same clock.
struct Device {
    explicit Device(const QString& service = "http://127.0.0.1:9")
        : client(web, {.CorvaneAppId = "1", .CorvaneServiceUrl = service + '/'}, device.ClientId) {}

    void LogIn() {
        const auto session = std::make_shared<ServiceSession>(Xid(7), Snid::Anonymous, Snuid("9"));
        session->SetPlayerId(Pid(7));
        session->SetToken("t", QDateTime::currentDateTimeUtc().addDays(1));
        client.SetSession(session);
    }

    QTemporaryDir folder;
    Preferences preferences;
    DeviceInfo device{preferences, "okey", "1.0.0"};
    WebClient web;
    ServiceClient client;
    ReachabilityNetStatus network{{}};
    TrackServiceJson requests{client, device};
    TrackAppLoadIdProvider loads{preferences, client, device, "1.0.0"};
};

struct Lanes {
    explicit Lanes(Device& device)
        : track(device.requests, device.client, device.network, device.loads, {.FloodTime = 0ms},
                device.folder.path()) {}

    void Report() { track.Log(TrackCount{.Counter = "play_now", .Taxonomy = {.Kingdom = "click", .Genus = "5:3:1"}}); }

    BatchedTrackService track;
};

} // namespace

// Promised: a report costs at most 1.5 times as much when its lane is full as when it is empty.
static void ReportIntoALane(benchmark::State& state) {
    TheApplication();
    Device device;
    Lanes lanes(device);
    for (int64_t i = 0; i < state.range(0); ++i)
        lanes.Report();
    for (auto _ : state)
        lanes.Report();
}
BENCHMARK(ReportIntoALane)->ArgName("waiting")->Arg(0)->Arg(10'000)->Iterations(5'000);

// Promised: while a hand is played, the longest frame takes at most twice as long when 10,000 records of earlier runs
// come back in each lane and go out.
static void PlayWhileRecordsComeBack(benchmark::State& state) {
    Application& application = TheApplication();
    SitDown(application);
    const HttpServer service([](const HttpRequest&) { return HttpResponse{200, R"({"batches":1})"}; });
    Device device(service.Url());
    {
        Lanes earlier(device);
        for (int64_t i = 0; i < state.range(0); ++i) {
            earlier.Report();
            earlier.track.Log(TrackLevel{.Level = 3});
            earlier.track.LogEvent(TrackEventBuilder("own", "").Datum("eventData", JsonObject{{"a", i}}).Build());
        }
    }
    device.LogIn();
    std::vector<double> times;
    for (auto _ : state) {
        Lanes lanes(device);
        int64_t arrived = 0;
        Lifetime lifetime;
        lanes.track.OnAfterSent.Subscribe(
            lifetime, [&](const std::vector<TrackRecord>& records) { arrived += std::ssize(records); });
        Settle();                                          // until the other thread has read the files
        const int64_t expected = 3 * state.range(0) - 100; // the oldest make room for the device's own
        for (int frame = 0; frame < 1000 || arrived < expected; ++frame) {
            const double begin = ThreadTime();
            Pass(application);
            times.push_back(ThreadTime() - begin);
        }
    }
    state.counters["longest ms"] = ShareOf(times, 1);
    state.counters["99 % ms"] = ShareOf(times, 0.99);
    state.counters["frames"] = static_cast<double>(times.size());
}
BENCHMARK(PlayWhileRecordsComeBack)->ArgName("records")->Arg(0)->Arg(10'000)->Iterations(1);
