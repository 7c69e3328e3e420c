#pragma once

#include "sdk/core/container/QemDependencyCoreUtil.h"

// `NetSettings`, `WebClient` and `NetStatusBase`.
struct QemDependencyCoreNet : Qem::Needs<QemDependencyCoreUtil> {
    void Init(Qem::Builder& builder) override;
};

// `PluginCallbackBridge` and `DeviceInfo`.
struct QemDependencyCorePlatform : Qem::Needs<QemDependencyCoreUtil> {
    void Init(Qem::Builder& builder) override;
};
