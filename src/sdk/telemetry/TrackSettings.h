#pragma once

#include "sdk/core/threading/Batcher.h"

// How a request names the player, by the generation of the service that an application is set up for.
NAMED_ENUM(StandardProps, Draft5, Qis, Draft4)

// How telemetry is collected and sent. Its lanes are alike; their batches are counted together.
struct TrackSettings {
    BatcherSettings Lane{.MaxQueuedJobs = 10'000,
                         .MaxConcurrentBatches = 1,
                         .MaxBatchSize = 1000,
                         .MaxRetries = 5,
                         .Interval = 5s,
                         .ResetTimerOnNewBatch = true,
                         .MaxStorageUsage = 5 * 1024 * 1024};
    std::chrono::milliseconds FloodTime = 60s; // in which so much is allowed; 0 for no limits
    int32_t MaxBatchesSentBeforeFlood = 100;   // 0 for any number, as with the others
    int32_t MaxCallsSentBeforeFlood = 50'000;
    int32_t MaxCallsQueuedBeforeFlood = 50'000;
    std::chrono::milliseconds HeartbeatInterval = 60s;
    QString HeartbeatAppId; // the application at the platform that counts what others have sent
    StandardProps PlayerNames = StandardProps::Draft5;
    bool InitializeForServer = false; // no device, but a server that reports

    bool Check() const; // logs each value that makes no sense
};
