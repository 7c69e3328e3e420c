#pragma once

#include "sdk/platform/service/QemDependencyServicesCommon.h"

// `TrackServiceBase`, and what stands behind it. The application may set its own `TrackSettings`.
struct QemDependencyServicesTrack : Qem::Needs<QemDependencyCorePlatform, QemDependencyServicesCommon> {
    void Init(Qem::Builder& builder) override;
};
