#pragma once

#include "sdk/telemetry/QemDependencyServicesTrack.h"

// `AnalyticsService`, which follows the application and the first login by itself. Where there is a log service, its
// measurements go there.
struct QemDependencyMetricsAnalytics : Qem::Needs<QemDependencyCorePlatform, QemDependencyCoreUtil,
                                                  QemDependencyServicesCommon, QemDependencyServicesTrack> {
    void Init(Qem::Builder& builder) override;
};
