#include "sdk/analytics/QemDependencyServicesYarb.h"

#include "sdk/analytics/YarbService.h"

void QemDependencyServicesYarb::Init(Qem::Builder& builder) {
    builder.SetFactory<YarbService>([](Qem::Initializer& all) {
        return std::make_shared<YarbService>(*all.Get<ServiceClientBase>(), *all.Get<DeviceInfo>());
    });
}
