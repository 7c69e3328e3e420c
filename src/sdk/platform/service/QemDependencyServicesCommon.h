#pragma once

#include "sdk/platform/QemDependencyCorePlatform.h"

// `ServiceClientBase` and `JwtLoginProvider`. The application sets `ServicesUrls`, and another
// `CorvaneServicesEnvironment` if it wants one.
struct QemDependencyServicesCommon : Qem::Needs<QemDependencyCoreNet, QemDependencyCorePlatform> {
    void Init(Qem::Builder& builder) override;
};
