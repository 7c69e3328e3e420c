#include "sdk/ads/ConsentManager.h"

#include "sdk/ads/AdRecords.h"
#include "sdk/ads/MoskManager.h"
#include "sdk/core/json/Json.h"
#include "sdk/core/json/JsonRecord.h"
#include "sdk/core/tasks/TaskUtil.h"

namespace {

constexpr QLatin1StringView mappingPrefix("cmp_mapping_");
constexpr int mostTries = 6;
constexpr auto betweenTries = 1s;
constexpr auto longestTry = 10s;
constexpr auto ownConsent = "Corvane"; // of the ads SDK
constexpr auto wall = "tapjoy";        // as a service that needs consent

bool IsTrue(const JsonObject& object, const char* key) {
    const JsonValue* value = object.Find(key);
    return value && *value == JsonValue(true);
}

} // namespace

// The mappings stand beside the block, not in it.
ConsentManagementConfiguration ConsentManagementConfiguration::Of(const JsonObject& answer,
                                                                  const AdsSettings& settings) {
    ConsentManagementConfiguration configuration;
    for (const JsonMember& member : answer.Members()) {
        const auto* service = member.Value.As<QString>();
        if (service && member.Name.startsWith(mappingPrefix))
            configuration.DpsMappings[member.Name.sliced(mappingPrefix.size())] = *service;
    }
    const JsonObject& block = answer.GetObject("cmp_ad_consent");
    const JsonValue* id = block.Find("cmp_config_id");
    const QString ownId = id && id->As<QString>() ? id->As<QString>()->trimmed() : QString();
    configuration.SettingsId = ownId.isEmpty() ? settings.ConsentSettingsId : ownId;
    const bool isComplete = block.Contains("cmp_vendor") && block.Contains("cmp_enable")
                            && block.Contains("cmp_reprompt") && !configuration.DpsMappings.empty();
    if (!isComplete || configuration.SettingsId.trimmed().isEmpty())
        return {};
    configuration.UsingCmp =
        block.GetString("cmp_vendor").trimmed().compare(settings.ConsentPlatform, Qt::CaseInsensitive) == 0;
    configuration.ControllerId = block.GetString("cmp_controller_id").trimmed();
    configuration.Enabled = IsTrue(block, "cmp_enable");
    configuration.ShouldReprompt = IsTrue(block, "cmp_reprompt");
    return configuration;
}

QString ConsentManagementConfiguration::ToString() const {
    QStringList mappings;
    for (const auto& [id, service] : DpsMappings)
        mappings += '[' + id + ", " + service + ']';
    return QString("Vendor = %1 SettingsId = %2 Enabled = %3 ShouldReprompt = %4 DpsMappings = %5")
        .arg(UsingCmp ? "ConsentPlatform" : ownConsent, SettingsId, Enabled ? "True" : "False",
             ShouldReprompt ? "True" : "False", mappings.join(','));
}

Task<bool> ConsentManager::Settle(JsonObject answer) {
    _isForgotten = false;
    const auto configuration = ConsentManagementConfiguration::Of(answer, _platform.settings);
    Log<ConsentManager>::Info("Received consent management configuration: {0}", configuration.ToString());
    if (isPassive) {
        _configuration = configuration;
        SetAttributes(false, _platform.settings.ConsentPlatform, true, false);
    } else if (!configuration.UsingCmp) {
        if (!_isEnabled) {
            _consents.reset();
            SetAttributes(false, ownConsent, false, false);
            _platform.Call(MoskManager::Bridge, "setGDPRConsent", {_platform.Activity()});
        }
    } else if (!configuration.Enabled) {
        SetAttributes(false, _platform.settings.ConsentPlatform, false, false);
        ApplyAll(configuration, true, false);
    } else {
        co_return co_await Restore(configuration);
    }
    co_return true;
}

Task<bool> ConsentManager::Restore(ConsentManagementConfiguration configuration) {
    const QString controller = configuration.ControllerId;
    // Without a controller id the platform knows the player only after a first start, which changes nothing.
    if (!_isEnabled && controller.isEmpty() && !(co_await Begin(configuration, false)).isEmpty())
        co_return false;
    Reset();
    if (!(co_await Begin(configuration, true)).isEmpty())
        co_return false;
    if (controller.isEmpty())
        co_return true;
    const bool isRestored = (co_await Try("restoreUserSession", controller, configuration)).isEmpty();
    if (isRestored)
        Apply(_status);
    co_return isRestored;
}

Task<QString> ConsentManager::Begin(ConsentManagementConfiguration configuration, bool isApplied) {
    if (isApplied)
        _configuration = configuration;
    const QString error = co_await Try("initialize", configuration.SettingsId, configuration);
    if (error.isEmpty() && isApplied) {
        _isEnabled = true;
        Apply(_status);
    }
    co_return error;
}

// A try that fails for good leaves the player without any service that needs consent.
Task<QString> ConsentManager::Try(QString method, QString argument, ConsentManagementConfiguration configuration) {
    QString error;
    for (int tries = 0; tries < mostTries && !_isForgotten; ++tries) {
        if (tries > 0)
            co_await Delay(betweenTries);
        const auto answer = co_await WithTimeout(*this, Ask(method, {argument}), longestTry);
        error = answer.value_or("no answer");
        if (error.isEmpty())
            co_return error;
    }
    Log<ConsentManager>::Warn("The consent platform has failed at {0}: {1}", method, error);
    ApplyAll(configuration, false, true);
    SetAttributes(false, _platform.settings.ConsentPlatform, _isEnabled, false);
    Reset();
    co_return error;
}

Task<QString> ConsentManager::Ask(QString method, PlatformValues arguments) {
    const Task<AdsMessage> next = _platform.Next({"OnConsentPlatformReady", "OnConsentPlatformFailed"});
    _platform.Call(_platform.settings.ConsentPlatform, method, arguments);
    const AdsMessage answer = co_await next;
    if (answer.Name == "OnConsentPlatformFailed")
        co_return answer.Text.isEmpty() ? "failed" : answer.Text;
    _status = Json::Object(answer.Text.toUtf8());
    co_return QString();
}

void ConsentManager::Apply(const JsonObject& status) {
    if (_isForgotten)
        return;
    _shouldCollect = status.GetBool("shouldCollectConsent");
    if (_shouldCollect) {
        ApplyAll(_configuration, false, true);
    } else {
        ApplyConsent(status);
    }
    SetAttributes();
}

void ConsentManager::ApplyConsent(const JsonObject& status) {
    ServiceConsents consents;
    for (const auto& each : status.GetListOf<JsonObject>("consents")) {
        const auto service = _configuration.DpsMappings.find(each.GetString("templateId"));
        if (service != _configuration.DpsMappings.end())
            consents[service->second] = each.GetBool("status");
    }
    if (!consents.empty()) // else the player has not answered, and the answer before holds
        Tell(consents, true);
}

void ConsentManager::ApplyAll(const ConsentManagementConfiguration& configuration, bool isGranted,
                              bool isSubjectToGdpr) {
    ServiceConsents consents;
    for (const auto& [id, service] : configuration.DpsMappings)
        consents[service] = isGranted;
    Tell(consents, isSubjectToGdpr);
}

void ConsentManager::Tell(const ServiceConsents& consents, bool isSubjectToGdpr) {
    _consents = consents;
    _isSubjectToGdpr = isSubjectToGdpr;
    JsonObject services;
    for (const auto& [service, isGranted] : consents)
        services[service] = isGranted;
    _platform.Call(MoskManager::Bridge, "setGDPRConsent",
                   {_platform.Activity(), QString::fromUtf8(Json::Serialize(services)), isSubjectToGdpr});
}

void ConsentManager::SetAttributes(bool shouldCollect, const QString& vendor, bool isEnabled, bool shouldReprompt) {
    _platform.Call(MoskManager::Bridge, "setShouldCollectConsent", {shouldCollect});
    _platform.Call(MoskManager::Bridge, "setConsentManagementConfigAttributes", {vendor, isEnabled, shouldReprompt});
}

void ConsentManager::Reset() {
    _platform.Call(_platform.settings.ConsentPlatform, "reset");
    _isEnabled = false;
    _shouldCollect = false;
}

void ConsentManager::Forget() {
    _isForgotten = true;
    if (_consents || GetTapjoyConsent() != GdprStatus::NotSubjectToGdpr) {
        ServiceConsents refused = _consents.value_or(ServiceConsents{{wall, false}});
        for (auto& [service, isGranted] : refused)
            isGranted = false;
        Tell(refused, _isSubjectToGdpr || !_consents);
    }
    if (_isEnabled)
        Reset();
}

GdprStatus ConsentManager::GetConsent(const QString& service) const {
    if (!_consents || !_isSubjectToGdpr || !_consents->contains(service))
        return GdprStatus::NotSubjectToGdpr;
    return _consents->at(service) ? GdprStatus::Consent : GdprStatus::Deny;
}

GdprStatus ConsentManager::GetTapjoyConsent() const {
    if (_consents)
        return GetConsent(wall);
    const QString text = ValueOr(_platform.Call(MoskManager::Bridge, "getPrivacyPolicy"), QString());
    const auto policy = JsonRecord::Read<CorvanePrivacyPolicy>(Json::Object(text.toUtf8()));
    return !policy.isSubjectToGDPR ? GdprStatus::NotSubjectToGdpr
           : policy.gdprConsent    ? GdprStatus::Consent
                                   : GdprStatus::Deny;
}

Task<QString> ConsentManager::ShowFirstLayer() {
    if (isPassive)
        co_return "ShowFirstLayer cannot be invoked when Passive Mode is enabled";
    if (!_isEnabled)
        co_return "ShowFirstLayer can only be invoked when vendor consent management is used";
    const Task<AdsMessage> next = _platform.Next({"OnConsentDismissed"});
    _platform.Call(_platform.settings.ConsentPlatform, "showFirstLayer");
    const JsonObject answer = Json::Object((co_await next).Text.toUtf8());
    _configuration.ShouldReprompt = false;
    Apply(answer);
    changed.Raise();
    Report(answer);
    co_return QString();
}

Task<QString> ConsentManager::ShowConsentSettingsDialog(bool showCloseButton) {
    if (isPassive)
        co_return "ShowConsentSettingsDialog cannot be invoked when Passive Mode is enabled";
    if (!_isEnabled)
        co_return "ShowConsentSettingsDialog can only be invoked when vendor consent management is used";
    const Task<AdsMessage> next = _platform.Next({"OnConsentDismissed"});
    _platform.Call(_platform.settings.ConsentPlatform, "showSecondLayer", {showCloseButton});
    const JsonObject answer = Json::Object((co_await next).Text.toUtf8());
    ApplyConsent(answer);
    changed.Raise();
    Report(answer);
    co_return QString();
}

void ConsentManager::ReadyToCollectConsent() {
    if (isPassive)
        Log<ConsentManager>::Warn("ReadyToCollectConsent cannot be invoked when Passive Mode is enabled");
    else if (_isEnabled && _shouldCollect)
        CollectConsent();
}

Task<void> ConsentManager::CollectConsent() {
    const QString error = co_await ShowFirstLayer();
    if (!error.isEmpty())
        Log<ConsentManager>::Warn("ConsentManager: {0}", error);
}

void ConsentManager::ReadyToApplyConsent() {
    if (!isPassive)
        return Log<ConsentManager>::Warn("CMP is not in passive mode. ReadyToApplyConsent is a no-op.");
    const QString status = ValueOr(_platform.Call(_platform.settings.ConsentPlatform, "getStatus"), QString());
    if (status.isEmpty())
        return Log<ConsentManager>::Warn("The consent platform is not initialised: there is nothing to apply");
    ApplyConsent(Json::Object(status.toUtf8()));
}

Task<void> ConsentManager::Report(JsonObject answer) {
    const Task<AdsMessage> next = _platform.Next({"OnTcfData"});
    _platform.Call(_platform.settings.ConsentPlatform, "getTcfData");
    const JsonObject attributes{{"controllerId", answer.GetString("controllerId")},
                                {"userInteraction", answer.GetString("userInteraction")},
                                {"tcString", (co_await next).Text}};
    _platform.Call(MoskManager::Bridge, "reportEvent",
                   {"cmp_ad_consent", QString::fromUtf8(Json::Serialize(attributes)), true});
}
