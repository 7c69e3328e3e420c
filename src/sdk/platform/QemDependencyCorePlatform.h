#pragma once

#include "sdk/core/container/QemDependencyCoreUtil.h"

// `NetSettings` and `WebClient`.
struct QemDependencyCoreNet : Qem::Needs<QemDependencyCoreUtil> {
    void Init(Qem::Builder& builder) override;
};

// `DeviceInfo`.
struct QemDependencyCorePlatform : Qem::Needs<QemDependencyCoreUtil> {
    void Init(Qem::Builder& builder) override;
};
