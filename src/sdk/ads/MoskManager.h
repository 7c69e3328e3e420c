#pragma once

#include "sdk/ads/Ad.h"
#include "sdk/ads/AdRecords.h"
#include "sdk/ads/ConsentManager.h"
#include "sdk/core/json/Json.h"
#include "sdk/core/json/JsonRecord.h"
#include "sdk/core/tasks/RetryHelper.h"

NAMED_ENUM(AdsSdk, unknown, helium, gam, admob)

// A player as the maker's platform knows them.
struct AdsPlayer {
    QString Id;
    QString Token;
};

// How the SDK runs. Only testers want it otherwise.
struct AdsOptions {
    QString Name = "Pellora"; // of the application, for experiments
    QString Environment = "production";
    QString Mediator = "gam";
    bool IsInDevelopment = false;
    bool ContinuesLoading = false;
    bool TracksPurchases = false; // kept for phones whose SDK can do it
    bool TestsNetworks = false;
};

NAMED_ENUM(SocialAccount, Facebook, Varn, Hobb)

// What the game has done with an item that it draws itself.
NAMED_ENUM(ContentReport, Displayed, FailedToDisplay, Clicked, HandleClick, Destroyed)

// The game's side of the ads SDK: it starts it, holds one ad for each slot and kind, and tells what becomes of them:
//
//     ads.happened.Subscribe(lifetime, [this](const AdEvent& event) { … });
//     ads.Precache(AdKind::Rewarded, slot);
class MoskManager {
public:
    static constexpr auto Bridge = "com.corvane.sdk.mobileads.engine.EngineHelper";
    static constexpr auto EngineSDKVersion = "12.0.0";

    explicit MoskManager(std::shared_ptr<AdsPlatform> platform);

    // Starts the SDK and fetches the player's token, the way to ask for consent and the consent: only then it is ready.
    void Start(int32_t clientId, const QString& appVersion, const AdsPlayer& player);
    void SetPlayer(const AdsPlayer& player); // at each login; a new player is asked for consent, too
    bool IsStarted() const { return _userContext != nullptr; }
    bool IsInitialized() const { return _isInitialized; }
    bool IsSettled() const { return _isSettled; } // it is known how this player wants to be asked for consent

    AdsOptions options;                       // from the start on
    void SetEnvironment(const QString& name); // at once
    void Pause() { PauseOrResume("pause"); }  // all networks, until they are resumed
    void Resume() { PauseOrResume("resume"); }
    bool IsPaused() const { return ValueOr(_platform->Call(Bridge, "isPaused"), true); }

    // What networks may know of the player besides the id.
    void SetAccount(SocialAccount network, const QString& id, const QString& token);
    void AddCustomTargetingParameter(const QString& key, const QString& value);
    void RemoveCustomTargetingParameter(const QString& key);

    void SetMemoryThreshold(std::optional<int64_t> bytes); // with less than that no ad is loaded
    void SetMoskAppLoadId(int64_t id) { _platform->Call(Bridge, "setMoskAppLoadId", {id}); }

    bool Exists(AdKind kind, const QString& slot) const { return _ads.contains({kind, slot}); }
    Ad& Create(AdKind kind, const QString& slot, const QString& surface = {}); // or the one that is there
    void Precache(AdKind kind, const QString& slot) { Create(kind, slot).Do(AdAction::Precache); }
    void Show(AdKind kind, const QString& slot, const QString& surface = {});
    bool IsAvailable(AdKind kind, const QString& slot) const;
    void Hide(AdKind kind, const QString& slot);
    void Destroy(AdKind kind, const QString& slot) { _ads.erase({kind, slot}); }

    // A banner lies at one of three places, or with its corner anywhere, in pixels.
    Ad& CreateBanner(const QString& slot, std::optional<AdSize> size = {},
                     BannerPosition position = BannerPosition::Top, bool usesSafeAreaOnly = true);
    Ad& CreateBanner(const QString& slot, AdSize size, QPoint corner);
    void SetPlace(AdKind kind, const QString& slot, QRect place); // of a banner or an icon, in pixels

    void Report(ContentReport report, const QString& lineItemId, const QString& detail = {}); // an address or error

    Event<AdsSdk, QString> OnSDKInitialized; // which networks it uses, or what was wrong
    Event<> OnConsentChanged;
    Event<AdEvent> happened;
    Event<AdImpressionData> OnDidTrackImpressionData;
    Event<TrackContext> OnMakeTrackCall;
    Event<AdCredit, AdCreditReward> OnCreditValidated;

    // What the SDK can tell of itself.
    CorvanePrivacyPolicy GetPrivacyPolicy() const { return Ask<CorvanePrivacyPolicy>("getPrivacyPolicy"); }
    CorvaneAdsNetworkInfo GetAdsNetworkInfo() const { return Ask<CorvaneAdsNetworkInfo>("getAdsNetworkInfo"); }
    AdImpressionData GetLastImpression(bool ofBanner) const; // without the revenue if it is not known
    QString GetAnonymousXid() const { return ValueOr(_platform->Call(Bridge, "getAnonymousXid"), QString()); }
    QString GetPlayerId() const;

    ConsentManager consent;

private:
    template <Record T> T Ask(const QString& question, const PlatformValues& arguments = {}) const {
        const QString answer = ValueOr(_platform->Call(Bridge, question, arguments), QString());
        return JsonRecord::Read<T>(Json::Object(answer.toUtf8()));
    }
    void PauseOrResume(const QString& method);
    Ad* Find(AdKind kind, const QString& slot) const;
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
    bool _hasStarted = false; // the SDK; token and consent may still be on their way
    bool _isSettling = false;
    bool _isSettled = false; // false: the next login tries again
    bool _isInitialized = false;
    std::map<std::pair<AdKind, QString>, std::unique_ptr<Ad>> _ads;
    std::map<QString, AdCredit> _credits; // under validation, by impression
    RetryHelper _tokens{"MoskManager.RetrieveAuthSession", {.MaxRetries = std::numeric_limits<int32_t>::max()}};
    RetryHelper _configs{"GetConfigRequest", {.MaxRetries = 5}};

public:
    Lifetime lifetime;
};
