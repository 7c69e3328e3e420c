#pragma once

#include "game/player/LoginEvents.h"
#include "sdk/platform/bridge/NativeObjects.h"

class AgeGateExperiment;
class AppleAuthenticationManager;
class BillingManager;
class CorvaneServices;
class CurrentUser;
class DeviceIdManager;
class ExperimentService;
class ExpressEventService;
class FacebookManager;
class FeedbackService;
class FortuneTellerService;
class FriendsManager;
class GameReports;
class GameService;
class GameFeaturesManager;
class GdprService;
class GuestIdentityPlatform;
class HuaweiTournamentService;
class LeaguesManager;
class LoginService;
class MarketingService;
class NativeShareComposer;
class PartnerCampaignManager;
class PluginCallbackBridge;
class Preferences;
class Prefs;
class ProductInventory;
class RoomsManager;
class SecretBox;
class ServiceClientBase;
class SocialPackageManager;
class SpinWheelManager;
class TapjoyManager;
class TimeBonusHelper;
class TournamentManager;
class TrackServiceBase;
class UserProfilePreferencesManager;
class VipService;
class WatchAndPlayController;
class WebClient;
class WebService;
class YarbService;
struct Catalogues;
struct DeviceInfo;
struct ServerSettings;
enum class Languages : int32_t;

// What a client needs from outside.
struct ClientGround {
    QString folder; // for what is kept between two runs; if empty, nothing is kept
    const ServerSettings& servers;
    WebClient& webClient;
    DeviceInfo& device;
    YarbService& experiments;
    ServiceClientBase& platform;
    Preferences& preferences; // of the maker's services
    TrackServiceBase& telemetry;
    PluginCallbackBridge& plugins;
    NativeObjects nativeObjects;
};

// The game of one player without a window: the connections, what belongs to the player, and all that several screens
// need. Every screen is given it. Managers that only one module needs stand in that module.
//
// Pitfall: only the names of its parts are known here. Include what you use, or each new part compiles all screens
// anew.
class Client : public LoginEvents {
    struct Parts;
    const std::unique_ptr<Parts> _parts; // before all that refers to them

public:
    explicit Client(const ClientGround& ground);
    ~Client();

    const DeviceInfo& device;

    Prefs& prefs;
    SecretBox& secrets;
    WebService& web;
    GameService& game;

    CurrentUser& user;
    LoginService& login; // what the last login has brought
    DeviceIdManager& deviceIds;
    FacebookManager& facebook;
    AppleAuthenticationManager& apple;
    GuestIdentityPlatform& identity;
    GdprService& gdpr;
    AgeGateExperiment& ageGate;
    ExperimentService& experiments;
    CorvaneServices& corvane;
    VipService& vip;
    FeedbackService& feedback;
    NativeShareComposer& share;
    MarketingService& marketing;

    BillingManager& billing;
    ProductInventory& products;
    PartnerCampaignManager& partners;
    TapjoyManager& tapjoy;

    SocialPackageManager& package;
    GameFeaturesManager& features;
    UserProfilePreferencesManager& profiles;
    FriendsManager& friends;
    Catalogues& catalogues;

    RoomsManager& rooms;
    TimeBonusHelper& timeBonus;
    GameReports& reports;
    TournamentManager& tournaments;
    WatchAndPlayController& giftGames;

    LeaguesManager& leagues;
    ExpressEventService& express;
    SpinWheelManager& wheel;
    FortuneTellerService& fortune;
    HuaweiTournamentService& partnerTournament;

    // Set by a program that has a window.
    std::function<void(const QString& text)> putOnClipboard = [](const QString&) {};
    std::function<QByteArray()> takeScreenshot = [] { return QByteArray(); };            // as JPEG
    std::function<void(const QString& account)> restoreLanguage = [](const QString&) {}; // that this player chose here
    std::function<void(Languages language)> chooseLanguage = [](Languages) {};
    std::function<Task<void>()> downloadContent;
    bool greetsNewPlayers = false; // with a lesson; false while something else is tried out

    static constexpr auto UserIdKey = "PrefKeyUserId"; // in the preferences: who played last
    static constexpr auto AppleIdKey = "PrefKeyAppleUserId";

    void LogOut();                        // nothing of this player is left for the next one
    void Forget();                        // only who the player is, after a login that has failed
    void ExpectPlayer(const QString& id); // who logs in now; if somebody else has played, that player is logged out

private:
    QString _player;

public:
    Lifetime lifetime;
};
