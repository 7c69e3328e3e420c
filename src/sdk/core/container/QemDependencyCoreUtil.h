#pragma once

#include "sdk/core/container/Qem.h"

// What every package of the SDK builds on: `Preferences` and `ApplicationLifecycle`. Time, posted work and the heart
// beat are no services: the frame clock gives them to everybody.
struct QemDependencyCoreUtil : Qem::Dependency {
    void Init(Qem::Builder& builder) override;
};
