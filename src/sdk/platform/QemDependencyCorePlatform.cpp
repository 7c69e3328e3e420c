#include "sdk/platform/QemDependencyCorePlatform.h"

#include "sdk/core/storage/Preferences.h"
#include "sdk/platform/bridge/PluginCallbackBridge.h"
#include "sdk/platform/device/DeviceInfo.h"
#include "sdk/platform/network/NetStatus.h"

void QemDependencyCoreNet::Init(Qem::Builder& builder) {
    builder.Set(std::make_shared<NetSettings>());
    builder.SetFactory<WebClient>(
        [](Qem::Initializer& all) { return std::make_shared<WebClient>(*all.Get<NetSettings>()); });
    builder.SetFactory<NetStatusBase>([](Qem::Initializer& all) {
        const auto status = std::make_shared<ReachabilityNetStatus>(*all.Get<NetSettings>());
        status->StartPeriodicCheck();
        return status;
    });
}

void QemDependencyCorePlatform::Init(Qem::Builder& builder) {
    builder.Set(std::make_shared<PluginCallbackBridge>());
    builder.SetFactory<DeviceInfo>([](Qem::Initializer& all) {
        return std::make_shared<DeviceInfo>(*all.Get<Preferences>(), "okey", all.Get<QemSettings>()->AppVersion);
    });
}
