#pragma once

#include "sdk/platform/jobs/FileJobStorage.h"
#include "sdk/platform/network/NetStatus.h"
#include "sdk/telemetry/TrackAppLoadIdProvider.h"
#include "sdk/telemetry/TrackServiceBase.h"
#include "sdk/telemetry/TrackServiceJson.h"
#include "sdk/telemetry/TrackSettings.h"

// How much was let through in the last while.
class FloodWindow {
public:
    // How many of these are too many; the others count from now on. A limit of 0 is none.
    int32_t Overflow(int32_t count, int32_t limit, std::chrono::milliseconds length);

private:
    std::deque<std::pair<std::chrono::milliseconds, int32_t>> _passed;
    int32_t _total = 0;
};

// The telemetry that everybody is given. What is reported waits in one of three lanes, also on the disk, and is sent
// every few seconds once somebody has logged in. What a run could not send goes out in the next one.
class BatchedTrackService : public TrackServiceBase {
public:
    // Keeps what waits in a lane of this name. Without one it lives in memory.
    using MakeQueue = std::function<std::unique_ptr<IBatchedJobStorage>(const QString& lane)>;

    BatchedTrackService(TrackServiceJson& requests, ServiceClientBase& client, NetStatusBase& network,
                        TrackAppLoadIdProvider& loads, const TrackSettings& settings, const MakeQueue& makeQueue);
    // In files. Without a folder the lanes live in memory.
    BatchedTrackService(TrackServiceJson& requests, ServiceClientBase& client, NetStatusBase& network,
                        TrackAppLoadIdProvider& loads, const TrackSettings& settings, const QString& folder);
    ~BatchedTrackService() override;

    TrackResult LogEvent(const TrackRecord& record) override;
    Task<TrackResult> LogMessage(TrackMessage message) override;
    Task<TrackResult> LogMessageClick(TrackMessageClick click) override;
    void SendImmediately() override;
    QString CurrentPlayerId() const override;
    void InitializeAppLoadId(const QString& action, bool isOfAnalytics) override;
    void RefreshAppLoadId(const QString& action, bool isOfAnalytics) override;

    void PauseBatchers() { _isPaused = true; } // what is reported is still kept
    void ResumeBatchers() { _isPaused = false; }

    Event<QString> OnCallGenerated; // the kind of a legacy call that is new
    Event<std::vector<CancelableJob<TrackRecord>>*> OnBeforeSend;
    Event<const TrackRecord&, TrackDroppedCause, QString> OnDropped;
    Event<const TrackRecord&> OnLoaded; // what an earlier run has left
    Event<const std::vector<TrackRecord>&> OnAfterSent;
    Event<bool, bool> OnBatchFlush; // whether it arrived, and whether it was the lane of the urgent ones

private:
    struct Lane;

    Lane& LaneOf(const TrackRecord& record);
    TrackResult Enqueue(TrackRecord record, std::optional<int32_t> storedIn);
    void BringBack(const QString& line, int32_t storedIn, Lane& lane);
    bool CanSend() const;
    void Beat();
    void BeforeBatch(std::vector<CancelableJob<TrackRecord>>& jobs);
    void OnJobDropped(Lane& lane, const TrackRecord& record, JobDroppedCause cause, const QString& reason);
    Task<void> Send(Lane* lane, std::vector<TrackRecord> records, Batcher<TrackRecord>::Done done);
    std::optional<int64_t> PlayerId() const;
    void Finish(Lane& lane, const std::vector<TrackRecord>& records, const TrackAnswer& result);

    TrackServiceJson& _requests;
    ServiceClientBase& _client;
    NetStatusBase& _network;
    TrackAppLoadIdProvider& _loads;
    const TrackSettings _settings;
    const bool _isLocal; // a service on this device needs no network
    FloodWindow _batchesSent;
    FloodWindow _callsSent;
    FloodWindow _callsQueued;
    bool _isPaused = false;
    bool _isSessionExpired = false;
    std::vector<std::unique_ptr<Lane>> _lanes; // normal, urgent, with data of a feature's own

public:
    Lifetime lifetime;
};
