#include "standin/AdNetwork.h"

namespace {

class SimulatedAdsTest : public testing::Test, protected AdNetwork {
protected:
    explicit SimulatedAdsTest(const char* word = "videos", const char* value = "") : AdNetwork(word, value) {
        ads->place = [this](AdStrip strip) {
            strips.push_back(strip);
            return Undo([this] { ++gone; });
        };
        manager.happened.Subscribe(lifetime, [this](const AdEvent& event) { events.push_back(event); });
        manager.OnCreditValidated.Subscribe(lifetime, [this](const AdCredit&, const AdCreditReward& reward) {
            events.push_back({.Name = reward.Type.isEmpty() ? "Refused" : "Credit"});
        });
        Start();
        Pass(3s);
    }

    QStringList Names() {
        QStringList names;
        for (const AdEvent& event : std::exchange(events, {}))
            names += event.Name;
        return names;
    }

    std::vector<AdEvent> events;
    std::vector<AdStrip> strips;
    int gone = 0;
    Lifetime lifetime;
};

class ConsentTest : public SimulatedAdsTest {
protected:
    ConsentTest() : SimulatedAdsTest("consent", "asks") {}
};

} // namespace

TEST_F(SimulatedAdsTest, TheNameOfASlotSaysHowItsAdsBehave) {
    struct Case {
        AdKind kind;
        const char* slot;
        QStringList names;
    };
    for (const auto& [kind, slot, names] :
         {Case{AdKind::Rewarded,
               "A",
               {"OnRewardedAdLoaded", "OnRewardedAdDisplayed", "OnRewardedAdDismissedWithResult", "Credit"}},
          Case{AdKind::Rewarded,
               "A_REFUSED",
               {"OnRewardedAdLoaded", "OnRewardedAdDisplayed", "OnRewardedAdDismissedWithResult", "Refused"}},
          Case{AdKind::Rewarded,
               "A_SKIP",
               {"OnRewardedAdLoaded", "OnRewardedAdDisplayed", "OnRewardedAdDismissedWithResult"}},
          Case{AdKind::Rewarded, "A_NOSHOW", {"OnRewardedAdLoaded", "OnRewardedAdFailedToDisplay"}},
          Case{AdKind::Interstitial,
               "A",
               {"OnInterstitialAdLoaded", "OnInterstitialAdDisplayed", "OnInterstitialAdDismissed"}},
          Case{AdKind::Interstitial,
               "A_SKIP",
               {"OnInterstitialAdLoaded", "OnInterstitialAdDisplayed", "OnInterstitialAdSkipped",
                "OnInterstitialAdDismissed"}},
          Case{AdKind::Interstitial,
               "A_LOWMEMORY",
               {"OnInterstitialAdFailedMemoryThreshold", "OnInterstitialAdFailedToDisplay"}},
          Case{AdKind::Prestitial, "A_NOFILL", {"OnPrestitialAdFailedToLoad", "OnPrestitialAdFailedToDisplay"}},
          Case{AdKind::CustomContent, "A", {"OnCustomContentLoaded"}},
          Case{AdKind::CustomContent, "A_NOFILL", {"OnCustomContentFailedToLoad"}}}) {
        manager.Precache(kind, slot);
        Pass(2s);
        manager.Show(kind, slot, "here");
        Pass(12s);
        manager.Destroy(kind, slot);
        QStringList seen = Names();
        std::ranges::sort(seen); // the credit may come first
        QStringList expected = names;
        std::ranges::sort(expected);
        EXPECT_EQ(seen, expected) << NameOf(kind).toStdString() << ' ' << slot;
    }
    manager.Precache(AdKind::Rewarded, "A_SLOW");
    Pass(5s);
    EXPECT_TRUE(events.empty());
    Pass(8s);
    EXPECT_EQ(Names(), QStringList("OnRewardedAdLoaded"));
}

TEST_F(SimulatedAdsTest, OfEachAdTheGameHearsWhatItNeeds) {
    QStringList earned;
    manager.OnDidTrackImpressionData.Subscribe(lifetime, [&](const AdImpressionData& data) {
        ASSERT_TRUE(data.Impression && data.Revenue);
        earned += QStringList{data.Impression->impressionId, data.Impression->slotName,
                              data.Impression->slotType,     data.Impression->providerId,
                              data.Impression->network,      QString::number(data.Revenue->revenue),
                              data.Revenue->currencyType}
                      .join(' ');
    });
    manager.OnCreditValidated.Subscribe(lifetime, [&](const AdCredit& credit, const AdCreditReward& reward) {
        earned += QStringList{credit.impressionId, credit.slotName, credit.surfaceName,
                              reward.Type,         reward.Value,    reward.Validity}
                      .join(' ');
    });
    for (const char* slot : {"FIRST", "SECOND", "THIRD"})
        manager.Precache(AdKind::Rewarded, slot);
    Pass(2s);
    manager.Show(AdKind::Rewarded, "SECOND", "menu");
    Pass(12s);
    QStringList heard;
    for (const AdEvent& event : events)
        heard += QStringList{event.Name, event.SlotName, event.SurfaceName, event.ImpressionId,
                             event.DidReceiveCredit ? "earned" : ""}
                     .join(' ')
                     .simplified();
    EXPECT_EQ(heard, QStringList({"OnRewardedAdLoaded FIRST imp7", "OnRewardedAdLoaded SECOND imp8",
                                  "OnRewardedAdLoaded THIRD imp9", "OnRewardedAdDisplayed SECOND menu imp8", "Credit",
                                  "OnRewardedAdDismissedWithResult SECOND menu imp8 earned"}));
    EXPECT_EQ(earned, QStringList({"imp8 SECOND rewarded test testnet 0.0125 USD", "imp8 SECOND menu video 1 today"}));
}

TEST_F(SimulatedAdsTest, BannersAndIconsLieWhereTheGamePutsThem) {
    ads->screen = [] { return AdsScreen{{1080, 2340}, {0, 100, 1080, 2200}, 320}; };
    manager.CreateBanner("STRIP", AdSize{320, 50}, BannerPosition::Bottom);
    manager.Show(AdKind::Banner, "STRIP");
    manager.CreateBanner("TOP", {}, BannerPosition::Top);
    manager.Show(AdKind::Banner, "TOP");
    ASSERT_EQ(strips.size(), 2U);
    EXPECT_EQ(strips[0].Place, QRect(220, 2200, 640, 100)) << "lifted by what is missing below, not by the notch";
    EXPECT_EQ(strips[1].Place.y(), 100);
    Pass(1s);
    strips[0].tapped();
    Pass(1s);
    EXPECT_EQ(Names(), QStringList({"OnBannerAdDisplayed", "OnBannerAdDisplayed", "OnBannerAdClicked"}));
    EXPECT_EQ(manager.GetLastImpression(true).Revenue->currencyType, "USD");
    manager.Hide(AdKind::Banner, "STRIP");
    manager.Destroy(AdKind::Banner, "TOP");
    EXPECT_EQ(gone, 2);

    manager.Create(AdKind::DynamicAdPlacement, "ICON", "corner");
    manager.SetPlace(AdKind::DynamicAdPlacement, "ICON", {10, 20, 90, 90});
    manager.Show(AdKind::DynamicAdPlacement, "ICON", "corner");
    Pass(1s);
    ASSERT_EQ(strips.size(), 3U);
    EXPECT_EQ(strips[2].Place, QRect(10, 20, 90, 90));
    strips[2].tapped();
    Pass(12s);
    EXPECT_TRUE(events.back().Name == "Credit" && events[events.size() - 2].DidReceiveCredit);
    manager.Hide(AdKind::DynamicAdPlacement, "ICON");
    EXPECT_EQ(gone, 3);
    manager.Show(AdKind::DynamicAdPlacement, "ANOTHER", "corner");
    EXPECT_EQ(strips.back().Place, QRect(0, 0, 0, 0)) << "nobody has placed it yet";
    EXPECT_EQ(Names(), QStringList({"OnDAPIconLoaded", "OnDAPIconDisplayed", "OnDAPIconClicked", "OnFullScreenAdLoaded",
                                    "OnFullScreenAdDisplayed", "OnFullScreenAdDismissed", "Credit"}));
    TakeLog();
}

TEST_F(SimulatedAdsTest, CustomContentIsTheGamesToDrawAndItsClicksAreHandled) {
    manager.Precache(AdKind::CustomContent, "NEWS");
    Pass(1s);
    ASSERT_EQ(events.size(), 1U);
    const auto contents = events.front().Contents;
    ASSERT_EQ(contents.size(), 2U);
    EXPECT_EQ(contents[0].Payload, R"({"title":"A test offer"})");
    manager.Report(ContentReport::HandleClick, contents[1].LineItemId, "https://example.com");
    manager.Report(ContentReport::HandleClick, contents[1].LineItemId, "fail");
    Pass(1s);
    ASSERT_EQ(events.size(), 3U);
    EXPECT_EQ(events[1].Name, "OnCustomContentHandledClick");
    EXPECT_EQ(events[2].ErrorMessage, "no such address");
}

TEST_F(ConsentTest, AConsentBelongsToHimWhoHasGivenIt) {
    int answer = 1; // refuses all
    ads->show = [&answer](AdPage) {
        TaskSource<int> chosen;
        chosen.Set(answer);
        return chosen.GetTask();
    };
    Pass(10s); // the platform for it has begun
    EXPECT_TRUE(manager.consent.CmpEnabled());
    EXPECT_EQ(manager.consent.GetTapjoyConsent(), GdprStatus::Deny) << "until the player has answered";
    manager.Precache(AdKind::Prestitial, "A");
    Pass(3s);
    manager.Show(AdKind::Prestitial, "A"); // it is the question
    Pass(5s);
    ASSERT_FALSE(events.empty());
    EXPECT_EQ(events.back().Step, AdStep::Dismissed) << "the game goes on";
    EXPECT_EQ(Names(), QStringList({"OnPrestitialAdLoaded", "OnPrestitialAdDisplayed", "OnPrestitialAdDismissed"}));
    EXPECT_EQ(manager.consent.GetTapjoyConsent(), GdprStatus::Deny);
    answer = 2; // one service
    SdkListener sdk(*ads);
    manager.consent.ShowConsentSettingsDialog(true);
    Pass(3s);
    EXPECT_EQ(
        sdk.Said(),
        QStringList({"showSecondLayer true", R"(setGDPRConsent - {"firebase":false,"tapjoy":true} true)", "getTcfData",
                     R"(reportEvent cmp_ad_consent {"controllerId":"test","userInteraction":"GRANULAR",)"
                     R"("tcString":"test"} true)"}));
    EXPECT_EQ(manager.consent.GetTapjoyConsent(), GdprStatus::Consent);
    EXPECT_EQ(manager.consent.GetConsent("firebase"), GdprStatus::Deny);
    answer = -1; // the player looks, and changes nothing
    manager.consent.ShowConsentSettingsDialog(true);
    Pass(3s);
    EXPECT_EQ(manager.consent.GetTapjoyConsent(), GdprStatus::Consent);

    manager.SetPlayer({"1003", "token"});
    EXPECT_EQ(manager.consent.GetTapjoyConsent(), GdprStatus::Deny) << "nothing of the former player";
    Pass(10s);
    EXPECT_EQ(manager.consent.GetTapjoyConsent(), GdprStatus::Deny) << "the player has not been asked";
    manager.SetPlayer({"1001", "token"});
    Pass(10s);
    EXPECT_EQ(manager.consent.GetTapjoyConsent(), GdprStatus::Consent);

    for (int frames = 1; frames < 4; ++frames) { // another player comes during the look-up
        manager.SetPlayer({"1003", "token"});
        Pass(10s);
        manager.SetPlayer({"1001", "token"});
        for (int i = 0; i < frames; ++i)
            Frame();
        standin.web.server.isRefusing = true;
        manager.SetPlayer({"1003", "token"});
        Pass(60s);
        EXPECT_EQ(manager.consent.GetConsent("tapjoy"), GdprStatus::NotSubjectToGdpr) << frames;
        standin.web.server.isRefusing = false;
    }
    TakeLog();
}

TEST(AdsSdk, IsToldWhoPlaysWhatAndWhatBecameOfEachAd) {
    AdNetwork network("videos");
    SdkListener sdk(*network.ads);
    network.Start();
    AdNetwork::Pass(3s);
    const QString qt = qVersion();
    EXPECT_EQ(
        sdk.Said(),
        QStringList(
            {"setPlayerId 1001", "setUserAuthInfo  1001 token",
             QString("addCustomTargetingParameterToUserContext - engineSdkVersion ") + MoskManager::EngineSDKVersion,
             "addAttribute name Pellora", "addAttribute version 1.0", "addAttribute engineVersion " + qt,
             "setDevelopmentModeEnabled false", "setContinueLoadingEnabled false", "setNetworksTestModeEnabled false",
             "setEnvironment production", "setDefaultMediator gam", "getSharedInstance okey",
             "start - - - okey 7 - " + qt + " 1.0", "version", "retrieveAuthSession", "setShouldCollectConsent false",
             "setConsentManagementConfigAttributes Corvane false false", "setGDPRConsent -"}));
    const HttpRequest& question = network.standin.web.last;
    EXPECT_EQ(question.method + ' ' + question.path.toLatin1(), "POST adEngine/getConfig");
    EXPECT_EQ(question.headers.at("authorization") + ' ' + question.headers.at("client-id"), "anonymous session 7");
    EXPECT_EQ(question.body, R"({"context":{"alternateUserId.playerId":"1001"}})")
        << "the service knows what this player has consented to";

    network.manager.Precache(AdKind::Rewarded, "FIRST");
    network.manager.Precache(AdKind::Rewarded, "SECOND");
    AdNetwork::Pass(2s);
    network.manager.Show(AdKind::Rewarded, "SECOND", "menu");
    AdNetwork::Pass(12s);
    network.manager.Destroy(AdKind::Rewarded, "SECOND");
    EXPECT_EQ(sdk.Said(), QStringList({"createRewardedAd - FIRST", "precacheRewardedAd 7", "createRewardedAd - SECOND",
                                       "precacheRewardedAd 8", "showRewardedAd 8 - menu", "validateCredit - imp8",
                                       "notifyCreditProcessed imp8", "destroyRewardedAd 8"}));
}

TEST(Consent, ThatWasGivenOnAnotherDeviceIsFound) {
    AdNetwork network("consent", "known");
    network.Start();
    AdNetwork::Pass(10s);
    EXPECT_EQ(network.manager.consent.GetTapjoyConsent(), GdprStatus::Consent);
    EXPECT_TRUE(network.manager.GetPrivacyPolicy().gdprConsent) << "the ads know it, too";
}

TEST(Consent, IsSettledWithTheNextLoginIfNobodyCouldSayHow) {
    AdNetwork network("consent", "asks");
    network.standin.web.server.isRefusing = true;
    network.Start();
    AdNetwork::Pass(60s);
    EXPECT_TRUE(network.manager.IsInitialized()) << "there are ads all the same";
    EXPECT_FALSE(network.manager.consent.CmpEnabled());
    network.standin.web.server.isRefusing = false;
    network.manager.SetPlayer({"1001", "token"});
    AdNetwork::Pass(10s);
    EXPECT_TRUE(network.manager.consent.CmpEnabled());
    TakeLog();
}

TEST(Consent, IsTakenAsRefusedIfNobodyCanAskForIt) {
    AdNetwork network("consent", "silent");
    network.Start();
    AdNetwork::Pass(120s);
    EXPECT_TRUE(network.manager.IsInitialized());
    EXPECT_FALSE(network.manager.consent.CmpEnabled());
    EXPECT_EQ(network.manager.consent.GetTapjoyConsent(), GdprStatus::Deny);
    TakeLog();
}
