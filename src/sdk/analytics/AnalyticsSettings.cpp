#include "sdk/analytics/AnalyticsSettings.h"

#include "sdk/core/util/MultiPreconditions.h"

bool AnalyticsSettings::Check() const {
    MultiPreconditions checks;
    checks.True(ColdStartLoadTime >= 0s, "ColdStartLoadTime >= 0");
    checks.True(LowFrameRateInMs >= 0, "LowFrameRateInMs >= 0");
    checks.True(FrameRateLimiterMultiplier > 0, "FrameRateLimiterMultiplier > 0");
    checks.True(MaxFrameTimeStored >= 0, "MaxFrameTimeStored >= 0");
    checks.True(SentRecordedEventLimiterMultiplier >= 0, "SentRecordedEventLimiterMultiplier >= 0");
    checks.True(SentCodeFlowLimiterMultiplier >= 0, "SentCodeFlowLimiterMultiplier >= 0");
    checks.True(RecordedEventTimePowerBase > 1, "RecordedEventTimePowerBase > 1"); // or nothing is ever longer
    checks.True(TelemetryHeartBeatPeriod > 0ms, "TelemetryHeartBeatPeriod > TimeSpan.Zero");
    return checks.IsSuccessful();
}
