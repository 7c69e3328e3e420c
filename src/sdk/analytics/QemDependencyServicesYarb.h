#pragma once

#include "sdk/platform/service/QemDependencyServicesCommon.h"

// `YarbService`.
struct QemDependencyServicesYarb : Qem::Needs<QemDependencyCorePlatform, QemDependencyServicesCommon> {
    void Init(Qem::Builder& builder) override;
};
