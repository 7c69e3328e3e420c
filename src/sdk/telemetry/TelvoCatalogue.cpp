#include "sdk/telemetry/TelvoCatalogue.h"

#include "sdk/telemetry/TelvoAttributionEvents.h"
#include "sdk/telemetry/TelvoDeviceEvents.h"
#include "sdk/telemetry/TelvoGameEvents.h"
#include "sdk/telemetry/TelvoGuildEvents.h"
#include "sdk/telemetry/TelvoPlayerEvents.h"

namespace {

template <class... Events> std::map<QString, QString> VersionsOf() {
    return {{Events::Type.Name, Events::Type.Version}...};
}

std::map<QString, QString> GuildVersions() {
    std::map<QString, QString> versions;
    for (const char* name : TelvoGuildEvent::Names)
        versions[QString("count.guilds_") + name] = "1.0.0";
    return versions;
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
        TelvoMessagingNotificationLocal, TelvoMessagingNotificationScheduled, TelvoGameEconomy, TelvoGameEconomyXplay,
        TelvoGameLocale, TelvoGamePerformance, TelvoGifts, TelvoQemRelease, TelvoPaymentIap, TelvoPerformanceBattery,
        TelvoPerformanceCpuUtilization, TelvoPerformanceMemoryUtilization, TelvoPerformanceThermal,
        TelvoAppsflyerInitialization, TelvoAppsflyerDeviceTracking, TelvoAdjustDeviceTracking, TelvoWindowsLat,
        TelvoIosAdnetworkAttributionRegistration, TelvoIosAppAdCv, TelvoIosAttConsentCapture,
        TelvoIosAttConsentUpdate>();
    static const std::map<QString, QString> guilds = GuildVersions();
    const auto& known = name.startsWith("count.guilds_") ? guilds : versions;
    const auto found = known.find(name);
    return found == known.end() ? QString() : found->second;
}
