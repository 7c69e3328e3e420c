#include "sdk/telemetry/TrackSettings.h"

#include "sdk/core/util/MultiPreconditions.h"

bool TrackSettings::Check() const {
    MultiPreconditions checks;
    checks.True(MaxBatchesSentBeforeFlood >= 0, "MaxBatchesSentBeforeFlood >= 0");
    checks.True(MaxCallsSentBeforeFlood >= 0, "MaxCallsSentBeforeFlood >= 0");
    checks.True(MaxCallsQueuedBeforeFlood >= 0, "MaxCallsQueuedBeforeFlood >= 0");
    checks.True(FloodTime >= 0ms, "FloodTime.TotalSeconds >= 0");
    checks.True(HeartbeatInterval > 0ms, "Interval > TimeSpan.Zero");
    return checks.IsSuccessful();
}
