#pragma once

#include "sdk/core/Task.h"
#include "sdk/core/util/Result.h"
#include "sdk/telemetry/TrackCalls.h"
#include "sdk/telemetry/TrackRecord.h"

// Why a record will not arrive.
NAMED_ENUM(TrackDroppedCause, QueueSizeExceeded, MaxRetriesReached, Canceled, CallsSentMaxFloodControl,
           CallsQueuedMaxFloodControl, BatchesSentMaxFloodControl, ServiceDisposed, PreconditionFailed, Refused)

// Whether a record was taken into the queue. Most callers do not look.
struct TrackResult : Result<TrackDroppedCause> {
    TrackResult() : Result(Success()) {}
    explicit TrackResult(TrackDroppedCause cause) : Result(Failure(cause)) {}
};

// The telemetry of the maker. Report something when it happens, once, and go on:
//
//     telemetry.Log(TrackCount{.Counter = "ping", .Value = 1});
//     telemetry.LogEvent(TrackEventBuilder("count.iap_purchase", "1.0.0").Datum("value", 1).Build());
//
// What comes in every frame is summed up first. A test that listens overrides `LogEvent`.
class TrackServiceBase {
public:
    TrackServiceBase() = default;
    TrackServiceBase(const TrackServiceBase&) = delete;
    TrackServiceBase& operator=(const TrackServiceBase&) = delete;
    virtual ~TrackServiceBase() = default;

    virtual TrackResult LogEvent(const TrackRecord& record) = 0;

    template <class Report> TrackResult Log(const Report& report) {
        const TrackRecord record = RecordOf(report);
        return record.IsValid() ? LogEvent(record) : TrackResult(TrackDroppedCause::PreconditionFailed);
    }

    // Messages name their sender, so they wait until a player has logged in.
    virtual Task<TrackResult> LogMessage(TrackMessage message) { return Ended(Log(message)); }
    virtual Task<TrackResult> LogMessageClick(TrackMessageClick click) { return Ended(Log(click)); }

    virtual void SendImmediately() {}                      // what waits, as far as the network allows
    virtual QString CurrentPlayerId() const { return {}; } // null while nobody has logged in

    // Each start of the game has an id, and so has each time after a pause: all that is reported names it.
    virtual void InitializeAppLoadId(const QString& /*action*/, bool /*isOfAnalytics*/) {}
    virtual void RefreshAppLoadId(const QString& /*action*/, bool /*isOfAnalytics*/) {}

private:
    static Task<TrackResult> Ended(const TrackResult& result) {
        TaskSource<TrackResult> ended;
        ended.Set(result);
        return ended.GetTask();
    }
};
