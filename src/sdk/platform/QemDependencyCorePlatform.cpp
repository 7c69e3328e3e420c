#include "sdk/platform/QemDependencyCorePlatform.h"

#include "sdk/core/storage/Preferences.h"
#include "sdk/platform/device/DeviceInfo.h"
#include "sdk/platform/http/WebClient.h"

void QemDependencyCoreNet::Init(Qem::Builder& builder) {
    builder.Set(std::make_shared<NetSettings>());
    builder.SetFactory<WebClient>(
        [](Qem::Initializer& all) { return std::make_shared<WebClient>(*all.Get<NetSettings>()); });
}

void QemDependencyCorePlatform::Init(Qem::Builder& builder) {
    builder.SetFactory<DeviceInfo>([](Qem::Initializer& all) {
        return std::make_shared<DeviceInfo>(*all.Get<Preferences>(), "okey", all.Get<QemSettings>()->AppVersion);
    });
}
