#include "sdk/platform/service/QemDependencyServicesCommon.h"

#include "sdk/platform/service/ServiceClient.h"
#include "sdk/platform/service/ServiceClientJwt.h"

void QemDependencyServicesCommon::Init(Qem::Builder& builder) {
    builder.Set(std::make_shared<CorvaneServicesEnvironment>(CorvaneServicesEnvironment::Production));
    builder.Set(std::make_shared<ServicesUrls>());
    builder.SetFactory<ServicesSettings>([](Qem::Initializer& all) {
        return std::make_shared<ServicesSettings>(ServicesSettings::For(
            all.Get<QemSettings>()->AppId, *all.Get<ServicesUrls>(), *all.Get<CorvaneServicesEnvironment>()));
    });
    builder.SetFactory<ServiceClientBase>([](Qem::Initializer& all) {
        return std::make_shared<ServiceClient>(*all.Get<WebClient>(), *all.Get<ServicesSettings>(),
                                               all.Get<DeviceInfo>()->ClientId);
    });
    builder.SetFactory<JwtLoginProvider>(
        [](Qem::Initializer& all) { return std::make_shared<JwtLoginProvider>(*all.Get<ServiceClientBase>()); });
}
