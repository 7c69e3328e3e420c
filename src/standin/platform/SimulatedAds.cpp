#include "standin/platform/SimulatedAds.h"

#include "sdk/core/json/Json.h"
#include "sdk/core/storage/Preferences.h"
#include "standin/desks/AdsDesk.h"
#include "standin/desks/BrandsDesk.h"
#include "standin/game/GameServer.h"

namespace {

constexpr auto adLength = 5s;
constexpr auto brokenLength = 2s;
constexpr auto slowLoading = 10s;
constexpr auto consentKey = "TestConsents"; // as the consent platform keeps them on a device

QString TextOf(const PlatformValues& values, size_t place) {
    return place < values.size() ? ValueOr(values[place], QString()) : QString();
}

QString Text(const JsonObject& json) { return QString::fromUtf8(Json::Serialize(json)); }

} // namespace

// One of a class, or the class itself.
class SimulatedAds::Object : public PlatformObject, public std::enable_shared_from_this<Object> {
public:
    Object(SimulatedAds& ads, QString kind, QString slot = {}, int32_t number = 0)
        : kind(std::move(kind)),
          slot(std::move(slot)),
          number(number),
          _ads(ads) {}

    PlatformValue Call(const QString& method, const PlatformValues& arguments) override {
        return _ads.Call(*this, method, arguments);
    }

    const QString kind; // "Rewarded", or the name of a class
    const QString slot;
    const int32_t number;
    bool isLoaded = false;

private:
    SimulatedAds& _ads;
};

SimulatedAds::SimulatedAds(GameServer& server, const QString& url, WebClient& web, Preferences& preferences)
    : AdsPlatform({.AppId = "okey",
                   .EngineUrl = url,
                   .OfferwallKey = "wall",
                   .ConsentPlatform = "TestConsent",
                   .ConsentSettingsId = "okey"},
                  web, preferences),
      _server(server) {}

std::shared_ptr<PlatformObject> SimulatedAds::Class(const QString& name) {
    return std::make_shared<Object>(*this, name);
}

std::optional<QString> SimulatedAds::Said(const char* word) const { return _server.Settings().Said("ads", word); }

bool SimulatedAds::HasOtherAds() const {
    return std::ranges::any_of(_server.Settings().Words, [](const auto& said) {
        const auto& [option, word] = said.first;
        return option == "ads" && word != "videos" && word != "quick" && word != "offers";
    });
}

PlatformValue SimulatedAds::Call(Object& self, const QString& method, const PlatformValues& arguments) {
    const auto ad = [&arguments] {
        return arguments.empty() ? nullptr
                                 : std::dynamic_pointer_cast<Object>(
                                       ValueOr<std::shared_ptr<PlatformObject>>(arguments.front(), nullptr));
    };
    if (method == "new" || method == "getSharedInstance" || method == "activity")
        return std::make_shared<Object>(*this, self.kind);
    if (method == "hashCode")
        return self.number;
    if (method == "setPlayerId")
        _playerId = TextOf(arguments, 0);
    else if (method == "start")
        Tell("OnMediatorSdkInitializationFinished", "gam:ok");
    else if (method == "retrieveAuthSession")
        Said("notoken") && _tokens++ < 2 ? Tell("OnAuthSessionFetchFailure", "no network")
                                         : Tell("OnAuthSessionFetchSuccess", AdsDesk::Token);
    else if (method.startsWith("create"))
        return std::make_shared<Object>(*this, QString(method).remove("create").remove("Ad"), TextOf(arguments, 1),
                                        ++_lastNumber);
    else if (method.startsWith("precache"))
        Load(ad());
    else if (method.startsWith("is") && method.endsWith("Available"))
        return ad() && ad()->isLoaded;
    else if (method == "getAdCreativeType")
        return ad() && ad()->kind == "Prestitial" && Said("consent") == "asks" ? "cmp" : "video";
    else if (method == "showRewardedAd" || method == "showInterstitialAd" || method == "showIfAvailable")
        ShowAd(ad(), TextOf(arguments, arguments.size() - 1));
    else if (method.startsWith("destroy") && ad())
        ad()->isLoaded = false;
    else if (method == "validateCredit")
        Tell("OnValidationSuccess",
             Text({{"impressionId", TextOf(arguments, 1)}, {"reward", JsonObject{{"type", "video"}, {"value", "1"}}}}));
    else if (method == "initialize" || method == "restoreUserSession") {
        if (Said("consent") != "silent")
            Tell("OnConsentPlatformReady", Text(Consents()));
    } else if (method == "showFirstLayer" || method == "showSecondLayer")
        AskForConsent(method == "showFirstLayer");
    else if (method == "connect")
        Tell(Said("offers") == "unreachable" ? "OnConnectFailure" : "OnConnectSuccess");
    else if (method == "setUserID") {
        _wallsPlayer = TextOf(arguments, 0);
        Tell("OnSetUserIDSuccess");
    } else if (method == "requestContent") {
        if (Said("offers") != "empty")
            Tell("OnContentReady");
    } else if (method == "showContent")
        ShowOffers(TextOf(arguments, 0) == "ChipOfferWall");
    else if (method == "getTcfData")
        Tell("OnTcfData", "test");
    return {};
}

Task<void> SimulatedAds::Tell(QString name, QString text) {
    co_await NextFrame();
    received.Raise({name, text});
}

// Without a word about ads there are videos, and nothing that a player has not asked for.
Task<void> SimulatedAds::Load(std::shared_ptr<Object> ad) {
    if (!ad || Said("silent"))
        co_return;
    if (Said("slow") && !std::exchange(_hasBeenSlow, true))
        co_await Delay(slowLoading);
    const bool isThere = ad->kind == "Rewarded" || HasOtherAds();
    ad->isLoaded = isThere && !Said("notloaded");
    const QString imp = ad->kind == "Rewarded" && ad->isLoaded ? ":imp" + QString::number(ad->number) : "";
    co_await Tell("On" + ad->kind + (ad->isLoaded ? "AdLoaded" : "AdFailedToLoad"), QString::number(ad->number) + imp);
}

Task<void> SimulatedAds::ShowAd(std::shared_ptr<Object> ad, QString surface) {
    if (!ad)
        co_return;
    const bool isRewarded = ad->kind == "Rewarded";
    const QString number = QString::number(ad->number);
    const QString imp = "imp" + number;
    const QString where = isRewarded ? ':' + surface + ':' + imp : ad->kind == "Interstitial" ? ':' + surface : "";
    const QString name = "On" + ad->kind + "Ad";
    if (!std::exchange(ad->isLoaded, false) || Said("failed"))
        co_return co_await Tell(name + "FailedToDisplay", number + where);
    co_await Tell(name + "Displayed", number + where);
    if (ad->kind == "Prestitial" && Said("consent") == "asks")
        co_return; // it is the question itself
    Tell("OnDidTrackImpressionData", Text({{"impressionDetails", Text({{"impressionId", imp},
                                                                       {"slotName", ad->slot},
                                                                       {"slotType", ad->kind.toLower()},
                                                                       {"providerId", "test"},
                                                                       {"network", "testnet"}})},
                                           {"revenueDetails", Text({{"revenue", 0.0125}, {"currencyType", "USD"}})}}));
    const bool isSeen =
        co_await ShowPage({"Test ad", Said("cancelled") ? brokenLength : adLength}) == 0 && !Said("cancelled");
    const bool isBackFirst = ++_shown % 2 == 0;
    if (isBackFirst)
        pageClosed.Raise();
    if (isSeen && isRewarded) {
        if (surface == "click_to_watch")
            AdsDesk::Of(_server).OnWatched(_playerId);
        co_await Tell("OnCreditAvailable",
                      Text({{"impressionId", imp}, {"slotName", ad->slot}, {"surfaceName", surface}}));
    }
    if (!isSeen && !isRewarded)
        co_await Tell(name + "Skipped", number);
    if (!Said("lost"))
        co_await Tell(name + "Dismissed", number + (isRewarded ? isSeen ? ":1" : ":0" : "") + where);
    if (!isBackFirst)
        pageClosed.Raise();
}

Task<int> SimulatedAds::ShowPage(AdPage page) {
    if (show)
        co_return co_await show(page);
    co_await Delay(std::max<std::chrono::milliseconds>(page.Length, 1s));
    co_return 0;
}

Task<void> SimulatedAds::ShowOffers(bool areForChips) {
    co_await NextFrame();
    if (co_await ShowPage({"Test offers", 0ms, {"Finish an offer"}}) == 0)
        BrandsDesk::Of(_server).OnOfferFinished(_wallsPlayer, areForChips);
    pageClosed.Raise();
    co_await Tell("OnContentDismissed");
}

JsonObject SimulatedAds::Consents() const {
    const JsonObject kept =
        Json::Deserialize(preferences.GetString(consentKey).toUtf8()).To<JsonObject>().value_or(JsonObject());
    JsonObject answer = kept;
    answer["shouldCollectConsent"] = kept.IsEmpty();
    return answer;
}

Task<void> SimulatedAds::AskForConsent(bool isFirst) {
    co_await NextFrame();
    const int answer = co_await ShowPage({"Test consent", 0ms, {"Allow all", "Refuse all", "Allow one service"}});
    pageClosed.Raise();
    if (answer >= 0 || isFirst) {
        const auto service = [](const char* id, bool isGranted) {
            return JsonObject{{"templateId", id}, {"status", isGranted}};
        };
        preferences.Set(
            consentKey,
            Text({{"controllerId", "test"},
                  {"userInteraction", answer == 0   ? "ACCEPT_ALL"
                                      : answer == 2 ? "GRANULAR"
                                                    : "DENY_ALL"},
                  {"consents", JsonList{service("T1", answer == 0 || answer == 2), service("T2", answer == 0)}}}));
        preferences.Save();
    }
    co_await Tell("OnConsentDismissed", Text(Consents()));
}
