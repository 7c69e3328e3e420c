#include "game/Client.h"

#include "game/events/ExpressEventService.h"
#include "game/events/FortuneTellerService.h"
#include "game/events/HuaweiTournamentService.h"
#include "game/events/LeaguesManager.h"
#include "game/events/SpinWheelManager.h"
#include "game/foundation/BuildInfo.h"
#include "game/foundation/preferences/NativePrefs.h"
#include "game/lobby/GameReports.h"
#include "game/lobby/TimeBonusHelper.h"
#include "game/lobby/TournamentManager.h"
#include "game/lobby/WatchAndPlayController.h"
#include "game/player/AppleAuthenticationManager.h"
#include "game/player/CorvaneServices.h"
#include "game/player/FeedbackService.h"
#include "game/player/GdprService.h"
#include "game/player/GuestIdentityPlatform.h"
#include "game/player/LoginService.h"
#include "game/player/NativeShareComposer.h"
#include "game/player/VipService.h"
#include "game/player/analytics/MarketingService.h"
#include "game/social/Catalogues.h"
#include "game/social/FriendsManager.h"
#include "game/social/GameFeaturesManager.h"
#include "game/social/SocialPackageManager.h"
#include "game/social/UserProfilePreferencesManager.h"
#include "game/store/PartnerCampaignManager.h"
#include "game/store/ProductInventory.h"
#include "game/store/TapjoyManager.h"

// In the order of the modules.
struct Client::Parts {
    Parts(const ClientGround& ground, Client& client)
        : prefs(ground.folder),
          secrets(ground.folder),
          web(ground.webClient, ground.servers),
          login(prefs, secrets),
          deviceIds(prefs, ground.device),
          facebook(prefs),
          identity(web, prefs, deviceIds, user),
          gdpr(ground.webClient, ground.servers),
          ageGate(prefs),
          experiments(ground.experiments, ageGate, prefs, web.Environment),
          corvane(client, ground.platform, experiments, game, prefs, secrets),
          vip(client, web),
          feedback(game, web, ground.device, [&client] { return client.takeScreenshot(); }),
          share(facebook,
                [&client](const QString& text, const QString& url) { client.putOnClipboard(text + ' ' + url); }),
          marketing(client, experiments, web, user, prefs),
          billing(client,
                  {ground.folder, ground.servers, ground.device, ground.preferences, ground.plugins,
                   ground.nativeObjects, ground.platform, ground.telemetry},
                  web, user),
          products(client, web, billing, user, prefs),
          partners(client, web),
          tapjoy(client, web, user, experiments),
          package(client, web, billing, products, user),
          features(client, web, package),
          profiles(client, game, web, facebook, user),
          friends(client, game, prefs, profiles),
          catalogues(client, game, prefs, web),
          rooms(game),
          timeBonus(game),
          reports(rooms, user),
          tournaments(client, game, user, prefs),
          giftGames(client, user),
          leagues(client, web, user),
          express(client, game, user),
          wheel({client, web, billing, products, user, prefs}),
          fortune(client, web),
          partnerTournament(client, web) {}

    Prefs prefs;
    SecretBox secrets;
    WebService web;
    GameService game;
    CurrentUser user;
    LoginService login;
    DeviceIdManager deviceIds;
    FacebookManager facebook;
    AppleAuthenticationManager apple;
    GuestIdentityPlatform identity;
    GdprService gdpr;
    AgeGateExperiment ageGate;
    ExperimentService experiments;
    CorvaneServices corvane;
    VipService vip;
    FeedbackService feedback;
    NativeShareComposer share;
    MarketingService marketing;
    BillingManager billing;
    ProductInventory products;
    PartnerCampaignManager partners;
    TapjoyManager tapjoy;
    SocialPackageManager package;
    GameFeaturesManager features;
    UserProfilePreferencesManager profiles;
    FriendsManager friends;
    Catalogues catalogues;
    RoomsManager rooms;
    TimeBonusHelper timeBonus;
    GameReports reports;
    TournamentManager tournaments;
    WatchAndPlayController giftGames;
    LeaguesManager leagues;
    ExpressEventService express;
    SpinWheelManager wheel;
    FortuneTellerService fortune;
    HuaweiTournamentService partnerTournament;
};

Client::Client(const ClientGround& ground)
    : _parts(std::make_unique<Parts>(ground, *this)),
      device(ground.device),
      prefs(_parts->prefs),
      secrets(_parts->secrets),
      web(_parts->web),
      game(_parts->game),
      user(_parts->user),
      login(_parts->login),
      deviceIds(_parts->deviceIds),
      facebook(_parts->facebook),
      apple(_parts->apple),
      identity(_parts->identity),
      gdpr(_parts->gdpr),
      ageGate(_parts->ageGate),
      experiments(_parts->experiments),
      corvane(_parts->corvane),
      vip(_parts->vip),
      feedback(_parts->feedback),
      share(_parts->share),
      marketing(_parts->marketing),
      billing(_parts->billing),
      products(_parts->products),
      partners(_parts->partners),
      tapjoy(_parts->tapjoy),
      package(_parts->package),
      features(_parts->features),
      profiles(_parts->profiles),
      friends(_parts->friends),
      catalogues(_parts->catalogues),
      rooms(_parts->rooms),
      timeBonus(_parts->timeBonus),
      reports(_parts->reports),
      tournaments(_parts->tournaments),
      giftGames(_parts->giftGames),
      leagues(_parts->leagues),
      express(_parts->express),
      wheel(_parts->wheel),
      fortune(_parts->fortune),
      partnerTournament(_parts->partnerTournament) {
    NativePrefs().MapTo(prefs, BuildInfo::BuildNumber().toInt());
    user.UserId = prefs.GetString(UserIdKey);
    leagues.fortuneTellerSummary = [this] { return fortune.GetSummary(); };
    rooms.hasSocialPackage = [this] { return package.IsUserSocialPackageActive(); };
}

Client::~Client() = default;

void Client::ExpectPlayer(const QString& id) {
    const QString former = std::exchange(_player, id);
    if (former.isEmpty() || former == id)
        return;
    web.ForgetPlayer();
    loggedOut.Raise();
}

void Client::LogOut() {
    ExpectPlayer({});
    Forget();
}

void Client::Forget() {
    user.Logout();
    for (const char* key : {UserIdKey, FacebookManager::UserIdKey, AppleIdKey})
        prefs.DeleteKey(key);
    ageGate.Reset();
    experiments.OnLogout();
}
