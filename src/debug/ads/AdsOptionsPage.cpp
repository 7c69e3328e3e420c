/*
 * Builds the testers' settings page and carries stored settings over to the ads SDK. Apart from
 * the banner location, which lives in a static field, the rows read Preferences whenever they are
 * asked and write changes back there. A new environment or mediator is also handed to MoskManager
 * at once and announced by a toast. The switches change just the preference, so
 * SetSettingsFromPrefs has to run again before the manager's options follow them.
 */
#include "debug/ads/AdsOptionsPage.h"

#include "debug/ads/TesterMessages.h"
#include "sdk/core/storage/Preferences.h"

// The spelling of the enumerators matters: NamesOf offers them as choices, and the chosen text is
// what gets stored and compared, for example with "gam" in SetMediator. Renaming one leaves the
// old text in preferences that are already stored.
NAMED_ENUM(GorskEnvironment, staging, production)
NAMED_ENUM(Mediator, gam, helium, admob)

namespace {

constexpr auto environmentKey = "Mosk.EnvironmentDropDownValue";
constexpr auto mediatorKey = "Mosk.Mediator";
constexpr auto developmentKey = "Mosk.DevelopmentModeEnabled";
constexpr auto loadingKey = "Mosk.ContinueLoadingI12";
constexpr auto purchasesKey = "Mosk.AutomatedInAppPurchaseTrackingEnabled";
constexpr auto networksKey = "Mosk.NetworksTestModeEnabled";
constexpr auto dialogKey = "Mosk.AutomationDialogEnabled";
constexpr auto safeAreaKey = "Mosk.UseSafeAreaOnlyForBannersEnabled";
constexpr auto sdkKey = "Mosk.MoskSDKEnabled";

QString Stored(const Preferences& preferences, const char* key, const char* otherwise) {
    return preferences.GetString(key, otherwise);
}

} // namespace

void AdsOptionsPage::SetSettingsFromPrefs(MoskManager& ads, const Preferences& preferences) {
    // Without a stored environment there is no call, so the manager keeps the one it has.
    if (preferences.HasKey(environmentKey))
        ads.SetEnvironment(preferences.GetString(environmentKey));
    AdsOptions& options = ads.options;
    // Each option serves as its own default, so an absent key leaves it as it was. The temporary
    // from toUtf8 lives until the end of the statement, long enough for Stored to read it.
    options.Mediator = Stored(preferences, mediatorKey, options.Mediator.toUtf8());
    options.ContinuesLoading = preferences.GetBool(loadingKey, options.ContinuesLoading);
    options.TracksPurchases = preferences.GetBool(purchasesKey, options.TracksPurchases);
    options.TestsNetworks = preferences.GetBool(networksKey, options.TestsNetworks);
}

bool AdsOptionsPage::IsMoskSDKEnabled(const Preferences& preferences) { return preferences.GetBool(sdkKey, true); }

bool AdsOptionsPage::IsCmpPassiveModeEnabled(const Preferences& preferences) {
    return preferences.GetBool(PassiveModeKey);
}

DebugRow AdsOptionsPage::Switch(const QString& name, const char* key, bool otherwise) {
    return DebugRow::Switch(
        name, [this, key, otherwise] { return _preferences.GetBool(key, otherwise); },
        [this, key](bool isOn) {
            _preferences.Set(key, isOn ? 1 : 0);
            _preferences.Save();
            // The switches share this handler, so the flag is read again whichever was pressed; it
            // can differ only after the one for the automation dialog.
            _showsDialogs = _preferences.GetBool(dialogKey, true);
        });
}

void AdsOptionsPage::SetEnvironment(const QString& name) {
    _preferences.Set(environmentKey, name);
    _ads.SetEnvironment(name);
    _messages.Toast("Environment changed to " + name);
}

void AdsOptionsPage::SetMediator(const QString& name) {
    // With nothing stored, "gam" counts as the current mediator: picking it then writes nothing
    // and shows no toast, whereas "helium" goes on to be stored.
    if (name == Stored(_preferences, mediatorKey, "gam"))
        return;
    _preferences.Set(mediatorKey, name);
    _preferences.Save();
    _ads.options.Mediator = name;
    _messages.Toast("Mediator changed to " + name + ". Restart the app to use the new mediator.");
}

DebugPage AdsOptionsPage::Page() {
    _showsDialogs = _preferences.GetBool(dialogKey, true);
    DebugRow environment{.Name = "Environment",
                         .Control = "choice",
                         .Get = [this] { return Stored(_preferences, environmentKey, "production"); },
                         .Set = [this](const QString& name) { SetEnvironment(name); },
                         .Choices = DebugRow::NamesOf<GorskEnvironment>()};
    DebugRow mediator{.Name = "Mediator",
                      .Control = "choice",
                      .Get = [this] { return Stored(_preferences, mediatorKey, "gam"); },
                      .Set = [this](const QString& name) { SetMediator(name); },
                      .Choices = DebugRow::NamesOf<Mediator>()};
    return {"Settings",
            {environment, mediator, DebugRow::Choice("Banner location", _banners),
             Switch("Development mode", developmentKey, true),
             Switch("Continue loading interstitials", loadingKey, true),
             Switch("Automated in-app purchase tracking", purchasesKey, false),
             Switch("Networks test mode", networksKey, true), Switch("Automation dialog", dialogKey, true),
             Switch("Safe area only for banners", safeAreaKey, true), Switch("Ads SDK enabled", sdkKey, true)}};
}
