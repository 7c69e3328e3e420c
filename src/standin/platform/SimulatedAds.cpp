#include "standin/platform/SimulatedAds.h"

#include "sdk/core/json/Json.h"
#include "sdk/core/storage/Preferences.h"
#include "sdk/core/threading/TimeUtil.h"
#include "standin/desks/AdsDesk.h"
#include "standin/desks/BrandsDesk.h"
#include "standin/game/GameServer.h"

namespace {

constexpr auto adLength = 5s;
constexpr auto brokenLength = 2s;
constexpr auto slowLoading = 10s;
constexpr auto consentKey = "TestConsents"; // of a player, as the consent platform keeps them on a device
constexpr auto gameSlots = "MOB_PELLORA_";
constexpr auto brandedSlot = "MOB_PELLORA_RWD";
constexpr auto brandedPicture = "/content/Static/Hostess/hostess-smiling.png";
constexpr double plainDpi = 160; // at which the sizes of banners are pixels

// What the name of a slot makes of its ads.
constexpr auto noFill = "NOFILL";
constexpr auto noShow = "NOSHOW";
constexpr auto lowMemory = "LOWMEMORY";
constexpr auto slow = "SLOW";
constexpr auto refused = "REFUSED";
constexpr auto skipped = "SKIP";

QString TextOf(const PlatformValues& values, size_t place) {
    return place < values.size() ? ValueOr(values[place], QString()) : QString();
}

int32_t NumberOf(const PlatformValues& values, size_t place) {
    return place < values.size() ? ValueOr(values[place], 0) : 0;
}

QString Text(const JsonObject& json) { return QString::fromUtf8(Json::Serialize(json)); }

} // namespace

// An object of a class, or the class itself.
class SimulatedAds::Object : public PlatformObject, public std::enable_shared_from_this<Object> {
public:
    explicit Object(SimulatedAds& ads, QString kind, QString slot = {}, int32_t number = 0)
        : kind(std::move(kind)),
          slot(std::move(slot)),
          number(number),
          _ads(ads) {
        _ads.livingAds += number != 0;
    }
    ~Object() override { _ads.livingAds -= number != 0; }

    PlatformValue Call(const QString& method, const PlatformValues& arguments) override {
        _ads.called.Raise(method, arguments);
        const auto answer = _ads._answers.find(method);
        return answer == _ads._answers.end() ? PlatformValue() : answer->second(*this, arguments);
    }

    bool Is(const char* word) const { return slot.contains(word); }
    QString Id() const { return QString::number(number); }
    QString Impression() const { return "imp" + Id(); }

    const QString kind; // "Rewarded", or the name of a class
    QString slot;
    const int32_t number; // of an ad
    QString surface;      // of an icon
    QRect place;          // of a banner or an icon, in pixels
    bool isLoaded = false;
    Undo strip; // while it is seen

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
      _server(server) {
    for (const char* maker : {"new", "getSharedInstance", "activity"})
        _answers[maker] = [this](Object& self, const PlatformValues&) {
            return std::make_shared<Object>(*this, self.kind);
        };
    _answers["hashCode"] = [](Object& self, const PlatformValues&) { return self.number; };
    AnswerSession();
    MakeAds();
    AnswerStrips();
    AnswerPages();
    AnswerContent();
    AnswerTesters();
    AnswerConsent();
    AnswerWall();
}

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

bool SimulatedAds::IsQuestion(const Object& ad) const {
    return ad.kind == "Prestitial" && Said("consent") == "asks" && _isConsentWanted;
}

// The ad that a call is about: the activity stands beside it.
SimulatedAds::AdObject SimulatedAds::AdIn(const PlatformValues& arguments) {
    for (const PlatformValue& each : arguments) {
        const auto ad = std::dynamic_pointer_cast<Object>(ValueOr<std::shared_ptr<PlatformObject>>(each, nullptr));
        if (ad && ad->number != 0)
            return ad;
    }
    return nullptr;
}

void SimulatedAds::Follow(const char* method, std::function<void(const AdObject& ad, const PlatformValues&)> action) {
    _answers[method] = [action = std::move(action)](Object&, const PlatformValues& arguments) {
        if (const AdObject ad = AdIn(arguments))
            action(ad, arguments);
        return PlatformValue();
    };
}

void SimulatedAds::AnswerSession() {
    using Arguments = const PlatformValues&;
    _answers["setPlayerId"] = [this](Object&, Arguments arguments) {
        _playerId = TextOf(arguments, 0);
        return PlatformValue();
    };
    _answers["start"] = [this](Object&, Arguments) {
        Tell("OnMediatorSdkInitializationFinished", "gam:ok");
        return PlatformValue();
    };
    _answers["retrieveAuthSession"] = [this](Object&, Arguments) {
        Said("notoken") && _tokens++ < 2 ? Tell("OnAuthSessionFetchFailure", "no network")
                                         : Tell("OnAuthSessionFetchSuccess", AdsDesk::Token);
        return PlatformValue();
    };
}

void SimulatedAds::MakeAds() {
    for (const auto& [method, kind] : {std::pair{"createBannerView", "Banner"},
                                       {"createDAPView", "DAP"},
                                       {"createInterstitialAd", "Interstitial"},
                                       {"createPrestitialAd", "Prestitial"},
                                       {"createRewardedAd", "Rewarded"},
                                       {"createCustomContentLoader", ""}})
        _answers[method] = [this, kind = QString(kind)](Object&, const PlatformValues& arguments) {
            const auto ad = std::make_shared<Object>(*this, kind, TextOf(arguments, 1), ++_lastNumber);
            if (kind == "Banner") {
                const double scale = screen().Dpi / plainDpi;
                ad->place = {NumberOf(arguments, 2), NumberOf(arguments, 3), qRound(NumberOf(arguments, 4) * scale),
                             qRound(NumberOf(arguments, 5) * scale)};
            } else if (kind == "DAP") {
                ad->surface = TextOf(arguments, 2);
                Load(ad);
            }
            return ad;
        };
    for (const char* end : {"hide", "hideDAP", "destroyBannerAd", "destroyDAP", "destroyInterstitialAd",
                            "destroyPrestitialAd", "destroyRewardedAd", "destroyCustomContentLoader"})
        Follow(end, [](const AdObject& ad, const PlatformValues&) {
            ad->isLoaded = false;
            ad->strip = {};
        });
}

void SimulatedAds::AnswerStrips() {
    using Arguments = const PlatformValues&;
    const auto move = [](const AdObject& ad, Arguments arguments) {
        ad->place = {NumberOf(arguments, 2), NumberOf(arguments, 3), NumberOf(arguments, 4), NumberOf(arguments, 5)};
    };
    Follow("setBannerAdPosition", [this, move](const AdObject& ad, Arguments arguments) {
        move(ad, arguments);
        if (std::exchange(ad->isLoaded, false)) // the ad is on the screen now
            ShowStrip(ad);
    });
    Follow("showBannerAd", [this](const AdObject& ad, Arguments) { ShowStrip(ad); });
    Follow("showDAP", [this, move](const AdObject& ad, Arguments arguments) {
        move(ad, arguments);
        ShowStrip(ad);
    });
}

void SimulatedAds::AnswerPages() {
    using Arguments = const PlatformValues&;
    for (const char* load : {"precacheInterstitialAd", "precachePrestitialAd", "precacheRewardedAd"})
        Follow(load, [this](const AdObject& ad, Arguments) { Load(ad); });
    for (const char* question : {"isInterstitialAdAvailable", "isPrestitialAdAvailable", "isRewardedAdAvailable"})
        _answers[question] = [](Object&, Arguments arguments) {
            const AdObject ad = AdIn(arguments);
            return ad && ad->isLoaded;
        };
    for (const char* method : {"showRewardedAd", "showInterstitialAd", "showIfAvailable"})
        Follow(method, [this](const AdObject& ad, Arguments arguments) {
            ShowAd(ad, TextOf(arguments, arguments.size() - 1));
        });
    _answers["getAdCreativeType"] = [this](Object&, Arguments arguments) -> QString {
        const AdObject ad = AdIn(arguments);
        return ad && IsQuestion(*ad) ? "cmp" : "video";
    };
    _answers["getBrandedHudIcon"] = [this](Object&, Arguments arguments) {
        const AdObject ad = AdIn(arguments);
        return !ad || ad->slot != brandedSlot ? QString()
                                              : Text({{"url", settings.EngineUrl + brandedPicture},
                                                      {"title", "Test brand"},
                                                      {"subtext", "Watch and win"},
                                                      {"height", 160},
                                                      {"width", 160}});
    };
    _answers["validateCredit"] = [this](Object&, Arguments arguments) {
        const QString impression = TextOf(arguments, 1);
        if (_refusedCredits.erase(impression) > 0)
            Tell("OnValidationFailure",
                 Text({{"impressionId", impression}, {"errorCode", "40961"}, {"errorMsg", "limit reached"}}));
        else
            Tell("OnValidationSuccess",
                 Text({{"impressionId", impression},
                       {"reward", JsonObject{{"type", "video"}, {"value", "1"}, {"validity", "today"}}}}));
        return PlatformValue();
    };
}

void SimulatedAds::AnswerContent() {
    using Arguments = const PlatformValues&;
    Follow("loadCustomContent",
           [this](const AdObject& loader, Arguments arguments) { LoadContent(loader, TextOf(arguments, 2)); });
    _answers["trackAndHandleClickedCustomContent"] = [this](Object&, Arguments arguments) {
        const QString line = TextOf(arguments, 0);
        const QString address = TextOf(arguments, 1);
        if (const AdObject loader = _loaders[line].lock()) {
            const QString text = QStringList{loader->Id(), loader->slot, line, address}.join('|');
            address == "fail" ? Tell("OnFailedHandleClick", text + "|no such address") : Tell("OnHandledClick", text);
        }
        return PlatformValue();
    };
}

// What only testers look at.
void SimulatedAds::AnswerTesters() {
    using Arguments = const PlatformValues&;
    _answers["version"] = [](Object&, Arguments) { return QString("test"); };
    _answers["pause"] = [this](Object&, Arguments) {
        _isPaused = true;
        return PlatformValue();
    };
    _answers["resume"] = [this](Object&, Arguments) {
        _isPaused = false;
        return PlatformValue();
    };
    _answers["isPaused"] = [this](Object&, Arguments) { return _isPaused; };
    _answers["getAnonymousXid"] = [](Object&, Arguments) { return QString("anonymous"); };
    _answers["getPlayerId"] = [this](Object&, Arguments) {
        return _playerId.isEmpty() ? QString("device") : _playerId;
    };
    _answers["getNativeScreenWidth"] = [this](Object&, Arguments) { return screen().Size.width(); };
    _answers["getNativeScreenHeight"] = [this](Object&, Arguments) { return screen().Size.height(); };
    _answers["convertAdWidthAndHeightInDpToPixels"] = [this](Object&, Arguments arguments) {
        const double scale = screen().Dpi / plainDpi;
        return Text(
            {{"Width", qRound(NumberOf(arguments, 1) * scale)}, {"Height", qRound(NumberOf(arguments, 2) * scale)}});
    };
    _answers["getLastBannerImpressionDetails"] = [this](Object&, Arguments) { return _lastImpressions[true]; };
    _answers["getLastFullScreenImpressionDetails"] = [this](Object&, Arguments) { return _lastImpressions[false]; };
    _answers["getPrivacyPolicy"] = [this](Object&, Arguments) { return _privacyPolicy; };
    _answers["getAdsNetworkInfo"] = [](Object&, Arguments) {
        return Text({{"mediator", "gam"},
                     {"initializationDuration", "120"},
                     {"networks", "gam:21.0;admob:"},
                     {"yarbAssignments", "test_ads:on;test_icons:off"}});
    };
}

void SimulatedAds::AnswerConsent() {
    using Arguments = const PlatformValues&;
    _answers["setShouldCollectConsent"] = [this](Object&, Arguments arguments) {
        _isConsentWanted = ValueOr(arguments.at(0), false);
        return PlatformValue();
    };
    _answers["setGDPRConsent"] = [this](Object&, Arguments arguments) {
        const auto consents = Json::Object(TextOf(arguments, 1).toUtf8()).Members();
        const bool isGranted =
            std::ranges::all_of(consents, [](const JsonMember& each) { return each.Value == JsonValue(true); });
        _privacyPolicy = Text({{"gdprConsent", isGranted},
                               {"isSubjectToGDPR", arguments.size() > 2 && ValueOr(arguments[2], false)},
                               {"ccpaConsent", true},
                               {"timestamp", TimeUtil::CurrentTimestamp()}});
        return PlatformValue();
    };
    _answers["initialize"] = [this](Object&, Arguments) {
        if (Said("consent") != "silent")
            Tell("OnConsentPlatformReady", Text(Consents()));
        return PlatformValue();
    };
    _answers["restoreUserSession"] = [this](Object&, Arguments arguments) {
        if (TextOf(arguments, 0) == AdsDesk::Controller)
            KeepConsents(0);
        Tell("OnConsentPlatformReady", Text(Consents()));
        return PlatformValue();
    };
    for (const bool isFirst : {true, false})
        _answers[isFirst ? "showFirstLayer" : "showSecondLayer"] = [this, isFirst](Object&, Arguments) {
            AskForConsent(isFirst);
            return PlatformValue();
        };
    _answers["getStatus"] = [this](Object&, Arguments) { return Text(Consents()); };
    _answers["getTcfData"] = [this](Object&, Arguments) {
        Tell("OnTcfData", "test");
        return PlatformValue();
    };
}

void SimulatedAds::AnswerWall() {
    using Arguments = const PlatformValues&;
    _answers["connect"] = [this](Object&, Arguments) {
        Tell(Said("offers") == "unreachable" ? "OnConnectFailure" : "OnConnectSuccess");
        return PlatformValue();
    };
    _answers["setUserID"] = [this](Object&, Arguments arguments) {
        _wallsPlayer = TextOf(arguments, 0);
        Tell("OnSetUserIDSuccess");
        return PlatformValue();
    };
    _answers["requestContent"] = [this](Object&, Arguments) {
        if (Said("offers") != "empty")
            Tell("OnContentReady");
        return PlatformValue();
    };
    _answers["showContent"] = [this](Object&, Arguments arguments) {
        ShowOffers(TextOf(arguments, 0) == "ChipOfferWall");
        return PlatformValue();
    };
}

Task<void> SimulatedAds::Tell(QString name, QString text) {
    co_await NextFrame();
    received.Raise({name, text});
}

// Without a word about ads there are videos, and nothing that a player has not asked for.
Task<void> SimulatedAds::Load(AdObject ad) {
    if (Said("silent") || _isPaused)
        co_return;
    if (ad->Is(slow) || (Said("slow") && _slowSlots.insert(ad->slot).second))
        co_await Delay(slowLoading);
    const QString name = "On" + ad->kind;
    if (ad->kind == "DAP")
        co_return co_await (ad->Is(lowMemory)
                                ? Tell("OnDAPFailedMemoryThreshold", ad->Id() + ':' + ad->surface + ":load")
                            : ad->Is(noFill) ? Tell("OnFullScreenAdFailedToLoad", ad->Id() + ':' + ad->surface)
                                             : Tell("OnDapIconLoaded", ad->Id() + ':' + ad->surface));
    if (ad->Is(lowMemory))
        co_return co_await Tell(name + "AdFailedMemoryThreshold", ad->Id() + ":load:");
    const bool isThere = ad->kind == "Rewarded" || HasOtherAds() || !ad->Is(gameSlots);
    ad->isLoaded = isThere && !Said("notloaded") && !ad->Is(noFill);
    const QString impression = ad->kind == "Rewarded" && ad->isLoaded ? ':' + ad->Impression() : "";
    co_await Tell(name + (ad->isLoaded ? "AdLoaded" : "AdFailedToLoad"), ad->Id() + impression);
}

Task<void> SimulatedAds::LoadContent(AdObject loader, QString slot) {
    loader->slot = slot;
    if (loader->Is(slow))
        co_await Delay(slowLoading);
    const QString start = loader->Id() + '|' + slot;
    if (loader->Is(noFill) || loader->Is(lowMemory))
        co_return co_await Tell("OnCustomContentFailedToLoad", start + "|nothing to show");
    QStringList items{start};
    for (const auto& [line, title] : {std::pair{"line1", "A test offer"}, {"line2", "Another one"}}) {
        _loaders[line] = loader;
        items += QStringList{line, slot, QString::fromLatin1(Text({{"title", title}}).toUtf8().toBase64())}.join(':');
    }
    co_await Tell("OnCustomContentLoaded", items.join('|'));
}

void SimulatedAds::TrackImpression(const Object& ad) {
    const bool isBanner = ad.kind == "Banner";
    const QString details = Text({{"impressionId", ad.Impression()},
                                  {"slotName", ad.slot},
                                  {"slotType", ad.kind.toLower()},
                                  {"creativeType", isBanner ? "image" : "video"},
                                  {"providerId", "test"},
                                  {"network", "testnet"}});
    _lastImpressions[isBanner] = details;
    Tell("OnDidTrackImpressionData",
         Text({{"impressionDetails", details},
               {"revenueDetails", Text({{"revenue", isBanner ? 0.0005 : 0.0125}, {"currencyType", "USD"}})}}));
}

Task<void> SimulatedAds::GiveCredit(AdObject ad, QString surface) {
    if (ad->Is(refused))
        _refusedCredits.insert(ad->Impression());
    co_await Tell("OnCreditAvailable",
                  Text({{"impressionId", ad->Impression()}, {"slotName", ad->slot}, {"surfaceName", surface}}));
}

// A banner or an icon, where the game wants it.
Task<void> SimulatedAds::ShowStrip(AdObject ad) {
    const bool isBanner = ad->kind == "Banner";
    const QString where = isBanner ? QString() : ':' + ad->surface;
    if (ad->Is(slow) && isBanner)
        co_await Delay(slowLoading);
    if (ad->Is(lowMemory))
        co_return co_await Tell(isBanner ? "OnBannerAdFailedMemoryThreshold" : "OnDAPFailedMemoryThreshold",
                                ad->Id() + where + ":display");
    if (ad->Is(noShow) || (ad->Is(noFill) && isBanner))
        co_return co_await Tell(isBanner ? "OnBannerAdFailedToDisplay" : "OnDAPIconFailedToDisplay", ad->Id() + where);
    ad->isLoaded = true;
    if (place)
        ad->strip = place({ad->slot, ad->place, [this, weak = std::weak_ptr(ad), isBanner] {
                               const AdObject tapped = weak.lock();
                               if (tapped && isBanner)
                                   Tell("OnBannerAdClicked", tapped->Id());
                               else if (tapped)
                                   OpenIcon(tapped);
                           }});
    if (isBanner)
        TrackImpression(*ad);
    co_await Tell(isBanner ? "OnBannerAdDisplayed" : "OnDAPIconDisplayed", ad->Id() + where);
}

Task<void> SimulatedAds::OpenIcon(AdObject icon) {
    const QString where = icon->Id() + ':' + icon->surface;
    for (const char* step : {"OnDAPIconClicked", "OnFullScreenAdLoaded", "OnFullScreenAdDisplayed"})
        co_await Tell(step, where);
    TrackImpression(*icon);
    const bool isSeen = co_await ShowPage({"Test ad", icon->Is(skipped) ? brokenLength : adLength}) == 0;
    pageClosed.Raise();
    const bool isEarned = isSeen && !icon->Is(skipped);
    co_await Tell("OnFullScreenAdDismissed", where + (isEarned ? ":1" : ":0"));
    if (isEarned)
        co_await GiveCredit(icon, icon->surface);
}

Task<void> SimulatedAds::ShowAd(AdObject ad, QString surface) {
    const bool isRewarded = ad->kind == "Rewarded";
    const QString number = ad->Id();
    const QString where = isRewarded                   ? ':' + surface + ':' + ad->Impression()
                          : ad->kind == "Interstitial" ? ':' + surface
                                                       : "";
    const QString name = "On" + ad->kind + "Ad";
    if (!std::exchange(ad->isLoaded, false) || Said("failed") || ad->Is(noShow))
        co_return co_await Tell(name + "FailedToDisplay", number + where);
    const bool isQuestion = IsQuestion(*ad);
    co_await Tell(name + "Displayed", number + where);
    if (isQuestion) // which the consent platform asks
        co_return;
    TrackImpression(*ad);
    const bool isBroken = Said("cancelled") || ad->Is(skipped);
    const bool isSeen = co_await ShowPage({"Test ad", isBroken ? brokenLength : adLength}) == 0 && !isBroken;
    const bool isBackFirst = ++_shown % 2 == 0;
    if (isBackFirst)
        pageClosed.Raise();
    if (isSeen && isRewarded) {
        if (surface == "click_to_watch")
            _server.Get<AdsDesk>().OnWatched(_playerId);
        co_await GiveCredit(ad, surface);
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
    const bool isHeardLate = Said("offers") == "covering";
    const Task<int> choice = ShowPage({"Test offers", 0ms, {"Finish an offer"}});
    if (!isHeardLate)
        Tell("OnContentShown");
    if (co_await choice == 0)
        _server.Get<BrandsDesk>().OnOfferFinished(_wallsPlayer, areForChips);
    if (isHeardLate)
        co_await Tell("OnContentShown");
    pageClosed.Raise();
    co_await Tell("OnContentDismissed");
}

JsonObject SimulatedAds::Consents() const {
    const JsonObject kept = Json::Object(preferences.GetString(consentKey + _playerId).toUtf8());
    JsonObject answer = kept;
    answer["shouldCollectConsent"] = kept.IsEmpty();
    return answer;
}

Task<void> SimulatedAds::AskForConsent(bool isFirst) {
    co_await NextFrame();
    const int answer = co_await ShowPage({"Test consent", 0ms, {"Allow all", "Refuse all", "Allow one service"}});
    pageClosed.Raise();
    if (answer >= 0 || isFirst)
        KeepConsents(answer);
    co_await Tell("OnConsentDismissed", Text(Consents()));
}

void SimulatedAds::KeepConsents(int answer) {
    const auto service = [](const char* id, bool isGranted) {
        return JsonObject{{"templateId", id}, {"status", isGranted}};
    };
    preferences.Set(
        consentKey + _playerId,
        Text({{"controllerId", AdsDesk::Controller},
              {"userInteraction", answer == 0   ? "ACCEPT_ALL"
                                  : answer == 2 ? "GRANULAR"
                                                : "DENY_ALL"},
              {"consents", JsonList{service("T1", answer == 0 || answer == 2), service("T2", answer == 0)}}}));
    preferences.Save();
}
