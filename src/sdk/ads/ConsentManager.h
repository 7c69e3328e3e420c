#pragma once

#include "sdk/ads/AdsPlatform.h"
#include "sdk/core/NamedEnum.h"
#include "sdk/core/json/JsonValue.h"

#include <map>

NAMED_ENUM(GdprStatus, NotSubjectToGdpr, Consent, Deny)

// How a player is asked for consent to personal ads, and by whom.
struct ConsentManagementConfiguration {
    bool UsingCmp = false; // by the consent platform, else by the ads SDK itself
    QString SettingsId;
    QString ControllerId; // by which the platform finds the player's answers again; it stands in no log
    bool Enabled = false;
    bool ShouldReprompt = false;
    std::map<QString, QString> DpsMappings; // the platform's name of a service, and ours

    static ConsentManagementConfiguration Of(const JsonObject& answer, const AdsSettings& settings);
    QString ToString() const;
};

using ServiceConsents = std::map<QString, bool>; // by service: whether it may use the player's data

// Asks the player where the law wants it, and tells the ads SDK the answer. Until there is one, it counts as no.
class ConsentManager {
public:
    explicit ConsentManager(AdsPlatform& platform) : _platform(platform) {}

    // Other code asks the player. The answer is handed on when that code calls `ReadyToApplyConsent`.
    bool isPassive = false;

    // For the present player; the configuration is empty if none is known. False if the platform has failed.
    Task<bool> Settle(JsonObject configuration);

    void Forget(); // before another player comes: until that player's answer is known, it is no

    bool CmpEnabled() const { return _isEnabled; }
    const std::optional<ServiceConsents>& Consents() const { return _consents; } // nothing if the ads SDK asks itself
    GdprStatus GetConsent(const QString& service) const;
    GdprStatus GetTapjoyConsent() const;

    // Both answer why the dialog could not be shown; nothing if all is well.
    Task<QString> ShowFirstLayer();
    Task<QString> ShowConsentSettingsDialog(bool showCloseButton);

    void ReadyToCollectConsent(); // a good moment to ask the player
    void ReadyToApplyConsent();   // the player has answered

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
    bool _isSubjectToGdpr = false;            // the player to whom `_consents` belong
    bool _isForgotten = false;                // the player whose consent is being settled has gone

public:
    Lifetime lifetime;
};
