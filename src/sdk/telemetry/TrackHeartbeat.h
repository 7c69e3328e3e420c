#pragma once

#include "sdk/core/threading/PeriodicJobScheduler.h"
#include "sdk/telemetry/BatchedTrackService.h"

// Tells once a minute how many legacy calls of each kind were made, so that the service can see what got lost. One
// player in a thousand does; a server always does. While nothing arrives it rests.
class TrackHeartbeat {
public:
    TrackHeartbeat(BatchedTrackService& track, TrackAppLoadIdProvider& loads, const ServiceClientBase& client,
                   const TrackSettings& settings);

private:
    void Report();
    void OnBatchFlush(bool hasArrived, bool isHighPriority);

    BatchedTrackService& _track;
    const ServiceClientBase& _client;
    const TrackSettings _settings;
    PeriodicJobScheduler _scheduler;
    std::array<int32_t, trackKinds.size()> _calls{};
    std::optional<int64_t> _coldAppLoadId;
    int64_t _sequenceId = 0;
    int32_t _failures = 0; // in a row

public:
    Lifetime lifetime;
};
