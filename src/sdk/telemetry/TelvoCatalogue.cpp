#include "sdk/telemetry/TelvoCatalogue.h"

#include "sdk/telemetry/TelvoDeviceEvents.h"
#include "sdk/telemetry/TelvoPlayerEvents.h"

namespace {

template <class... Events> std::map<QString, QString> VersionsOf() {
    return {{Events::Type.Name, Events::Type.Version}...};
}

} // namespace

QString VersionOfTelvoEvent(const QString& name) {
    static const std::map<QString, QString> versions = VersionsOf<
        TelvoClientBuildVersion, TelvoClientMake, TelvoClientMemory, TelvoClientModel, TelvoClientModelVersion,
        TelvoClientNetworkCarrier, TelvoClientNetworkConnection, TelvoClientOperationMode, TelvoClientOsVersion,
        TelvoClientPlatform, TelvoColdAppLoadCounter, TelvoColdAppLoadId, TelvoWarmAppLoadId, TelvoWarmAppLoadCounter,
        TelvoServerLoadId, TelvoPackageVersion, TelvoTimeZone, TelvoDeviceAudio, TelvoDeviceController,
        TelvoDeviceCpuProfile, TelvoDeviceDisplay, TelvoDeviceGpuDriver, TelvoDeviceGpuProfile, TelvoDeviceGraphicsApi,
        TelvoDeviceId, TelvoDeviceLocale, TelvoDeviceMemoryCapacityBytes, TelvoDeviceRamProfile,
        TelvoDeviceStorageProfile, TelvoGoogleAid, TelvoIdfa, TelvoIdfv, TelvoWindowsAid, TelvoTermsOfService,
        TelvoPlayerActive, TelvoPlayerAuth, TelvoPlayerDemographics, TelvoUserAgent, TelvoComplianceAgeGateError,
        TelvoComplianceAgeGateProfile, TelvoComplianceAgeGateSubmit, TelvoComplianceAgeGateView, TelvoFriendList,
        TelvoMessagingNotificationLocal, TelvoMessagingNotificationScheduled>();
    const auto found = versions.find(name);
    return found == versions.end() ? QString() : found->second;
}
