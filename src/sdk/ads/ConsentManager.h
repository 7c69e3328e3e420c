#pragma once

#include "sdk/ads/AdsPlatform.h"
#include "sdk/core/NamedEnum.h"
#include "sdk/core/json/JsonValue.h"

#include <map>

NAMED_ENUM(GdprStatus, NotSubjectToGdpr, Consent, Deny)

// How a player is asked for his consent to personal ads, and by whom.
struct ConsentManagementConfiguration {
    bool UsingCmp = false; // by the consent platform, else by the ads SDK itself
    QString SettingsId;
    QString ControllerId; // by which his answers are found again; it stands in no log
    bool Enabled = false;
    bool ShouldReprompt = false;
    std::map<QString, QString> DpsMappings; // the platform's name of a service, and ours

    static ConsentManagementConfiguration Of(const JsonObject& answer, const AdsSettings& settings);
    QString ToString() const;
};

using ServiceConsents = std::map<QString, bool>; // whether he lets a service use his data

// Asks the player where the law wants it, and tells the ads SDK what he has answered. Until he has, it counts as no.
class ConsentManager {
public:
    explicit ConsentManager(AdsPlatform& platform) : _platform(platform) {}

    // Someone else asks the player. His answers are only handed on, when whoever asks him says so.
    bool isPassive = false;

    // For whoever plays now; the configuration is empty if nobody knows any. False if the platform has failed.
    Task<bool> Settle(JsonObject configuration);

    void Forget(); // another player comes: until his own answer is known, it is no

    bool CmpEnabled() const { return _isEnabled; }
    const std::optional<ServiceConsents>& Consents() const { return _consents; } // nothing if the ads SDK asks itself
    GdprStatus GetConsent(const QString& service) const;
    GdprStatus GetTapjoyConsent() const;

    // They answer why it could not be shown; nothing if all is well.
    Task<QString> ShowFirstLayer();
    Task<QString> ShowConsentSettingsDialog(bool showCloseButton);

    void ReadyToCollectConsent(); // a good moment to ask him
    void ReadyToApplyConsent();   // he has answered

    Event<> changed;

private:
    Task<void> CollectConsent();
    Task<bool> Restore(ConsentManagementConfiguration configuration);
    Task<QString> Begin(ConsentManagementConfiguration configuration, bool isApplied);
    Task<QString> Try(QString method, QString argument, ConsentManagementConfiguration configuration);
    Task<QString> Ask(QString method, PlatformValues arguments);
    Task<void> Report(JsonObject answer);
    void Apply(const JsonObject& status);
    void ApplyConsent(const JsonObject& status);
    void ApplyAll(const ConsentManagementConfiguration& configuration, bool isGranted, bool isSubjectToGdpr);
    void Tell(const ServiceConsents& consents, bool isSubjectToGdpr);
    void SetAttributes(bool shouldCollect, const QString& vendor, bool isEnabled, bool shouldReprompt);
    void SetAttributes() {
        SetAttributes(_shouldCollect, _platform.settings.ConsentPlatform, _isEnabled, _configuration.ShouldReprompt);
    }
    void Reset();

    AdsPlatform& _platform;
    ConsentManagementConfiguration _configuration;
    bool _isEnabled = false;
    bool _shouldCollect = false;
    JsonObject _status;                       // what the platform has said last
    std::optional<ServiceConsents> _consents; // as the ads SDK was told them; nothing if it asks the player itself
    bool _isSubjectToGdpr = false;            // whoever they belong to
    bool _isForgotten = false;                // the player whose consent is being settled

public:
    Lifetime lifetime;
};
