#pragma once

#include "sdk/ads/Ad.h"
#include "sdk/ads/AdRecords.h"
#include "sdk/ads/ConsentManager.h"
#include "sdk/core/tasks/RetryHelper.h"

NAMED_ENUM(AdsSdk, unknown, helium, gam, admob)

// A player as the maker's platform knows him.
struct AdsPlayer {
    QString Id;
    QString Token;
};

// The game's side of the ads SDK: it starts it, holds one ad for each slot and kind, and tells what becomes of them:
//
//     ads.happened.Subscribe(lifetime, [this](const AdEvent& event) { … });
//     ads.Precache(AdKind::Rewarded, slot);
class MoskManager {
public:
    static constexpr auto Bridge = "com.corvane.sdk.mobileads.engine.EngineHelper";
    static constexpr auto EngineSDKVersion = "12.0.0";

    explicit MoskManager(std::shared_ptr<AdsPlatform> platform);

    // The SDK, the player's token there, how he is asked for consent, his consent: only then it is ready.
    void Start(int32_t clientId, const QString& appVersion, const AdsPlayer& player);
    void SetPlayer(const AdsPlayer& player); // another one is asked for his own consent
    bool IsStarted() const { return _userContext != nullptr; }
    bool IsInitialized() const { return _isInitialized; }

    bool Exists(AdKind kind, const QString& slot) const { return _ads.contains({kind, slot}); }
    Ad& Create(AdKind kind, const QString& slot, const QString& surface = {}); // or the one that is there
    void Precache(AdKind kind, const QString& slot) { Create(kind, slot).Do(AdAction::Precache); }
    void Show(AdKind kind, const QString& slot, const QString& surface = {}) {
        Create(kind, slot, surface).Do(AdAction::Show, surface);
    }
    bool IsAvailable(AdKind kind, const QString& slot) const;
    void Destroy(AdKind kind, const QString& slot) { _ads.erase({kind, slot}); }

    Event<AdsSdk, QString> OnSDKInitialized; // with what there is to say
    Event<> OnConsentChanged;
    Event<AdEvent> happened;
    Event<AdImpressionData> OnDidTrackImpressionData;
    Event<AdCredit, AdCreditReward> OnCreditValidated;

    ConsentManager consent;

private:
    Task<void> Run(int32_t clientId, QString appVersion);
    void StartRunner(int32_t clientId, const QString& appVersion);
    Task<void> SettleConsent();
    Task<Result<QString, QString>> FetchToken();
    Task<Result<QString, JsonObject>> RequestConfig(QString token, QString playerId);
    void OnMessage(const AdsMessage& message);
    void OnAdEvent(AdEvent event);
    Task<void> AskForConsent(AdEvent displayed);
    void OnValidated(const QString& text, bool isGranted);
    void OnImpressionData(const QString& text);

    const std::shared_ptr<AdsPlatform> _platform;
    std::shared_ptr<PlatformObject> _userContext;
    int32_t _clientId = 0;
    AdsPlayer _player;
    bool _hasStarted = false; // the SDK; the rest may be on its way
    bool _isSettling = false;
    bool _isInitialized = false;
    std::map<std::pair<AdKind, QString>, std::unique_ptr<Ad>> _ads;
    std::map<QString, AdCredit> _credits; // under validation, by impression
    RetryHelper _tokens{"MoskManager.RetrieveAuthSession", {.MaxRetries = std::numeric_limits<int32_t>::max()}};
    RetryHelper _configs{"GetConfigRequest", {.MaxRetries = 5}};

public:
    Lifetime lifetime;
};
