/*
 * Drives AnalyticsTelemetry with a hand-moved clock and looks at what comes out: "count" records
 * on a track, hook calls, or metrics handed to a log service. Recorded events are timed and code
 * flows are counted by how they end. Both are gathered first and sent as sums once a report is
 * due, so the tests have to advance the clock before they can expect output. Telemetry works only
 * after HasStarted is set on the shared state and BeginProcessing has been called, in that order
 * here. The last test covers the batching of LogServiceAdapter alone.
 */
#include "sdk/analytics/AnalyticsTelemetry.h"
#include "sdk/core/threading/TimeUtil.h"
#include "support/Frames.h"
#include "support/TrackRecorder.h"

#include <gtest/gtest.h>

namespace {

// Takes measurements, and refuses at once.
struct RefusingLog : LogServiceBase {
    void Log(const QString&, const JsonObject&) override {}
    void LogPerformance(const PerformanceMetric& metric) override {
        // Kept before the call is raised, so metrics caused from inside the raise land behind this
        // one and metrics[0] stays the first that was sent.
        metrics.push_back(metric);
        TaskSource<Result<>> call;
        // The task is handed out while still pending and fails right after, so a listener sees the
        // call begin and end within one LogPerformance.
        BeginLog.Raise("LogService.LogPerformance(metric)", call.GetTask());
        call.Set(Result<>::Failure("no"));
    }
    std::vector<PerformanceMetric> metrics;
};

// What the tests share. The order of the members matters: device is built from preferences and
// adapter from log, so those must come first, and they are destroyed last.
struct Ground {
    FrameClock clock;
    Preferences preferences;
    DeviceInfo device{preferences, "okey", "1.0.0"};
    TrackRecorder track;
    AnalyticsHooks hooks;
    RefusingLog log;
    LogServiceAdapter adapter{log, 256};
};

} // namespace

TEST(AnalyticsTelemetry, MeasuresHowLongThingsTake) {
    Ground ground;
    SharedState state({.AppId = "7", .AppVersion = "1"}, ground.track, ground.preferences, ground.device);
    AnalyticsTelemetry telemetry(state, ground.hooks);
    // Before the start there is no event to hand out: the id is 0 and the attempt leaves one log
    // entry.
    EXPECT_EQ(telemetry.BeginRecordedEvent("early"), 0);
    EXPECT_EQ(TakeLog().size(), 1);
    // Set after telemetry was built, yet it takes effect, so telemetry must look at the same state
    // object and not at a copy.
    state.HasStarted = true;
    telemetry.BeginProcessing();
    const uint32_t event = telemetry.BeginRecordedEvent("load", "big");
    // One second in the foreground, then 1200 s away, then 250 ms after the resume: 1000 + 250
    // gives the 1250 expected below.
    ground.clock.Advance(1s);
    telemetry.OnAppPaused();
    ground.clock.Advance(600s);
    const uint32_t inBackground = telemetry.BeginRecordedEvent("fetch");
    ground.clock.Advance(600s);
    telemetry.OnAppResumed();
    telemetry.OnHeartBeat();
    ground.clock.Advance(250ms);
    EXPECT_TRUE(telemetry.EndRecordedEvent(event));
    // An id ends once. The second end is turned down and accounts for the single log entry.
    EXPECT_FALSE(telemetry.EndRecordedEvent(event));
    EXPECT_EQ(TakeLog().size(), 1);
    const auto reports = ground.track.Of("count");
    ASSERT_EQ(reports.size(), 6);
    EXPECT_EQ(reports[0].GetString("kingdom") + ' ' + reports[0].GetString("class") + ' '
                  + reports[0].GetString("family"),
              "load average 1");
    // With one measurement the average and the percentiles coincide, so the six records carry the
    // same value.
    for (const JsonObject& report : reports)
        EXPECT_EQ(report.GetInt("value"), 1250) << "without the time away";
    // The 61 s are not enough for a second report, so this end is only gathered.
    ground.clock.Advance(61s);
    EXPECT_TRUE(telemetry.EndRecordedEvent(inBackground));
    EXPECT_EQ(ground.track.Of("count").size(), 6) << "the next report comes after two minutes";
    telemetry.OnRecordedEvent("fetch", "", 100ms);
    ground.clock.Advance(60s);
    telemetry.OnRecordedEvent("fetch", "", 120ms);
    // 61 + 60 = 121 s have passed since the first report, which exceeds the two minutes. The three
    // "fetch" measurements go out as one set of six, making 12.
    EXPECT_EQ(ground.track.Of("count").size(), 12);
}

TEST(AnalyticsTelemetry, CountsHowThingsEnd) {
    Ground ground;
    SharedState state({.AppId = "7", .AppVersion = "1"}, ground.track, ground.preferences, ground.device);
    AnalyticsTelemetry telemetry(state, ground.hooks);
    state.HasStarted = true;
    telemetry.BeginProcessing();
    int missing = 0;
    const Lifetime lifetime;
    // The lifetime is declared after the counter that the handler captures, so it is destroyed
    // before the counter.
    ground.hooks.MissingCodeFlow.Subscribe(lifetime, [&](const CodeFlow&) { ++missing; });
    const uint32_t good = telemetry.BeginCodeFlow("login");
    telemetry.BeginCodeFlow("login");
    telemetry.BeginCodeFlow("login");
    // A failure without a reason is refused and leaves the flow open, which is why the success on
    // the next line still works.
    EXPECT_FALSE(telemetry.EndCodeFlowWithFailure(good, ""));
    EXPECT_TRUE(telemetry.EndCodeFlowWithSuccess(good, "guest"));
    EXPECT_FALSE(telemetry.EndCodeFlowWithSuccess(good, "guest"));
    // Two of the three flows were never ended. After 300 s the heartbeat gives them up: the hook
    // hears of them one by one, while the report holds a single record with the value 2.
    ground.clock.Advance(300s);
    telemetry.OnHeartBeat();
    EXPECT_EQ(missing, 2);
    EXPECT_EQ(TakeLog().size(), 3);
    const auto reports = ground.track.Of("count");
    ASSERT_EQ(reports.size(), 2);
    EXPECT_EQ(reports[0].GetString("class") + ' ' + reports[0].GetString("value"), "Success_guest 1");
    EXPECT_EQ(reports[1].GetString("class") + ' ' + reports[1].GetString("value"), "Missing 2");
}

TEST(AnalyticsTelemetry, AReportNamesWhatWasMeasuredWhereAndHowItEnded) {
    Ground ground;
    // Pins the date, not the clock: the 61 s advanced below make reports due, but clientDeviceTs
    // stays at 1'700'000'000 s, written in milliseconds.
    TimeUtil::Override(TimeUtil::TimestampToDateTime(1'700'000'000));
    SharedState state({.AppId = "7", .AppVersion = "1"}, ground.track, ground.preferences, ground.device);
    state.HasStarted = true;
    state.SessionId = "session";
    state.CurrentGamePhase = GamePhase::InMainMenu;
    state.CurrentUserData = "quick";
    AnalyticsTelemetry telemetry(state, ground.hooks);
    telemetry.BeginProcessing();
    QStringList heard;
    const Lifetime lifetime;
    ground.hooks.CodeFlow.Subscribe(lifetime, [&](const CodeFlow& flow) {
        heard += QStringList{NameOf(flow.Phase),    flow.UserData,      flow.CodeFlowName,
                             flow.CodeFlowUserData, NameOf(flow.State), flow.Info}
                     .join(' ');
    });
    // Starts a fresh flow with the same name and user data on each call, so that the two failures
    // fall under one key.
    const auto begin = [&] { return telemetry.BeginCodeFlow("login", "first"); };
    telemetry.EndCodeFlowWithSuccess(begin(), "guest");
    telemetry.EndCodeFlowWithFailure(begin(), "no answer");
    // The first two ends wait. After 61 s the third makes the report due and is itself included,
    // hence "Failure_no answer" with the value 2.
    ground.clock.Advance(61s);
    telemetry.EndCodeFlowWithFailure(begin(), "no answer");
    telemetry.OnRecordedEvent("load", "big", 250ms);
    // Undone before the checks, so that the pinned date doesn't reach later tests.
    TimeUtil::Override({});
    EXPECT_EQ(heard, QStringList({"InMainMenu quick login first Success guest",
                                  "InMainMenu quick login first Failure no answer",
                                  "InMainMenu quick login first Failure no answer"}));
    EXPECT_EQ(ground.track.TakeLines(), R"(
count "counter":"code_flow","clientDeviceTs":1700000000000,"value":1,"attribute":"session","kingdom":"login",
   "phylum":"InMainMenu-quick","class":"Success_guest","family":"3","genus":"first"
count "counter":"code_flow","clientDeviceTs":1700000000000,"value":2,"attribute":"session","kingdom":"login",
   "phylum":"InMainMenu-quick","class":"Failure_no answer","family":"3","genus":"first"
count "counter":"event","clientDeviceTs":1700000000000,"value":250,"attribute":"session","kingdom":"load",
   "phylum":"InMainMenu-quick","class":"average","family":"1","genus":"big"
count "counter":"event","clientDeviceTs":1700000000000,"value":250,"attribute":"session","kingdom":"load",
   "phylum":"InMainMenu-quick","class":"p50","family":"1","genus":"big"
count "counter":"event","clientDeviceTs":1700000000000,"value":250,"attribute":"session","kingdom":"load",
   "phylum":"InMainMenu-quick","class":"p90","family":"1","genus":"big"
count "counter":"event","clientDeviceTs":1700000000000,"value":250,"attribute":"session","kingdom":"load",
   "phylum":"InMainMenu-quick","class":"p95","family":"1","genus":"big"
count "counter":"event","clientDeviceTs":1700000000000,"value":250,"attribute":"session","kingdom":"load",
   "phylum":"InMainMenu-quick","class":"p99","family":"1","genus":"big"
count "counter":"event","clientDeviceTs":1700000000000,"value":250,"attribute":"session","kingdom":"load",
   "phylum":"InMainMenu-quick","class":"p100","family":"1","genus":"big"
)");
}

// A service that refuses at once ends a measured call inside the report of such calls.
TEST(AnalyticsTelemetry, ALogServiceIsMeasuredWithoutAnEnd) {
    Ground ground;
    // With an adapter passed in, reports go to the log service instead of the track, which the
    // last check confirms by finding no records.
    SharedState state({.AppId = "7", .AppVersion = "1"}, ground.track, ground.preferences, ground.device,
                      &ground.adapter);
    AnalyticsTelemetry telemetry(state, ground.hooks);
    state.HasStarted = true;
    telemetry.BeginProcessing();
    ground.clock.Advance(61s);
    telemetry.OnRecordedEvent("load", "", 100ms);
    EXPECT_EQ(ground.log.metrics[0].Metric, "analytics_performance");
    EXPECT_EQ(ground.log.metrics[0].Fields.GetString("category"), "event_load_average");
    // Sending a metric is itself a measured call that could bring about further metrics. The bound
    // shows that this dies out instead of feeding itself.
    EXPECT_LT(ground.log.metrics.size(), 20);
    EXPECT_TRUE(ground.track.records.empty());
}

TEST(LogServiceAdapter, ABatchKeepsTheNewestOnes) {
    Ground ground;
    // Room for two entries: of "a", "b" and "c" the oldest is dropped, leaving "b" and "c".
    LogServiceAdapter adapter(ground.log, 2);
    adapter.StartBatch();
    for (const char* name : {"a", "b", "c"})
        adapter.Log({name, {}});
    // Added after the entries were logged but before the batch ends, and it still reaches them:
    // the first one sent reads "b" with x = 1, so "b1".
    adapter.AddEntryModifier([](PerformanceMetric& metric) { metric.Fields["x"] = 1; });
    adapter.EndBatch();
    ASSERT_EQ(ground.log.metrics.size(), 2);
    EXPECT_EQ(ground.log.metrics[0].Metric + QString::number(ground.log.metrics[0].Fields.GetInt("x")), "b1");
    adapter.EndBatch();
    EXPECT_EQ(TakeLog().size(), 2);
}
