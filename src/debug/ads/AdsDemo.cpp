#include "debug/ads/AdsDemo.h"

#include "game/foundation/Logger.h"
#include "sdk/core/Retire.h"
#include "sdk/platform/device/DeviceTypes.h"

AdsDemo::AdsDemo(Panels& panels, AdsPlatform& platform)
    : _ads(platform.shared_from_this()),
      _ground{_ads, panels, platform} {
    if (AdsOptionsPage::IsMoskSDKEnabled(platform.preferences))
        Start(platform);
    else
        Logger::Info("Demo started.  Skipping Mosk SDK initialization.");
    Open();
}

void AdsDemo::Start(const AdsPlatform& platform) {
    _ads.Pause();
    Logger::Info("Testing: MoskManager.Instance.Pause.");
    _ads.Resume();
    Logger::Info("Testing: MoskManager.Instance.Resume.");
    AdsOptionsPage::SetSettingsFromPrefs(_ads, platform.preferences);
    _ads.OnSDKInitialized.Subscribe(lifetime, [this](AdsSdk sdk, const QString& message) {
        Logger::Info(QString("%1 Initialized. Message: %2 and IsInitialized: %3")
                         .arg(NameOf(sdk), message, _ads.IsInitialized() ? "True" : "False"));
        if (_menu)
            _menu->Refresh();
    });
    _ads.OnConsentChanged.Subscribe(lifetime, [this] { LogConsents(); });
    _ads.OnDidTrackImpressionData.Subscribe(lifetime, [](const AdImpressionData& data) {
        Logger::Info(QString("Impression Details: %1 and Revenue Details: %2")
                         .arg(data.Impression ? data.Impression->impressionId : "")
                         .arg(data.Revenue ? data.Revenue->revenue : 0));
    });
    _ads.OnMakeTrackCall.Subscribe(
        lifetime, [](const TrackContext& context) { Logger::Info("TrackContext: " + context.Counter); });
    _ads.options.Name = "Mosk_DEMO";
    _ads.consent.isPassive = AdsOptionsPage::IsCmpPassiveModeEnabled(platform.preferences);
    const ClientId client = platform.screen().IsTablet() ? ClientId::AndroidTablet : ClientId::AndroidPhone;
    _ads.Start(static_cast<int32_t>(client), MoskManager::EngineSDKVersion, {});
}

void AdsDemo::LogConsents() const {
    const auto& consents = _ads.consent.Consents();
    if (!consents)
        return Logger::Info("OnConsentChanged: CMP is not enabled");
    QStringList each;
    for (const auto& [service, isGranted] : *consents)
        each += QString("[%1, %2]").arg(service, isGranted ? "True" : "False");
    Logger::Info("OnConsentChanged: Collected GDPR Consent through CMP has changed: " + each.join(','));
}

// When the menu is closed, it opens again: there is no other screen.
void AdsDemo::Open() {
    _menu = Make<AdsMenu>(_ground);
    _menu->closed.Subscribe(lifetime, [this] { Open(); });
}
