#include "game/player/CorvaneServices.h"
#include "game/foundation/web/LoginCalls.h"
#include "game/foundation/web/WebService.h"
#include "sdk/core/storage/Preferences.h"
#include "sdk/platform/service/ServiceClient.h"
#include "standin/Standin.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

class CorvaneServicesTest : public testing::Test {
protected:
    WebLoginResponse LogIn() {
        const auto login = web.Ask<WebLoginResponse>(WebCalls::WebLogin, {{"device_id", "d"},
                                                                          {"device_type", "android"},
                                                                          {"version", "100"},
                                                                          {"uid", ""},
                                                                          {"onesignal_player_id", ""},
                                                                          {"login_type", "guest"},
                                                                          {"device_token", ""}});
        Frame();
        return ResultOf(login).value();
    }
    void Assign(const QString& experiment, const QString& variant, const JsonObject& variables = {}) {
        standin.web.platform.experiments[experiment] = {{"variant", variant}, {"variables", variables}};
    }

    FrameClock clock;
    Standin standin{{}};
    Preferences preferences;
    Prefs prefs{""};
    SecretBox secrets{""};
    DeviceInfo device{preferences, "okey", "1.0.0"};
    WebClient client;
    WebService web{client, standin.servers};
    ServiceClient platform{
        client, {.CorvaneAppId = "1", .CorvaneServiceUrl = standin.servers.PlatformUrl}, device.ClientId};
    YarbService yarb{platform, device};
    AgeGateExperiment ageGate{prefs};
    ExperimentService experiments{yarb, ageGate, prefs, Environment::Test};
    GameService game;
    LoginEvents events;
    CorvaneServices corvane{events, platform, experiments, game, prefs, secrets};

public:
    Lifetime lifetime;
};

} // namespace

TEST_F(CorvaneServicesTest, ALoginOpensTheSessionAndBringsTheExperiments) {
    Assign("ccpa_all_games", "OptedOut");
    Assign("regional_age_gate", "v",
           {{"show", "true"}, {"min_age", "13"}, {"type", "range"}, {"ranges", "[[null,12],[13,null]]"}});
    Assign("pellora_game_config", "v", {{"interstitial_daily_cap", "7"}, {"interstitial_game_count_interval", "x"}});
    Assign("tapjoy_promo_multipliers", "v", {{"currency_type", "Ticket"}, {"multiplier", "3"}});
    int ready = 0;
    experiments.OnExperimentsReady.Subscribe(lifetime, [&ready] { ++ready; });
    const WebLoginResponse login = LogIn();
    events.webLoggedIn.Raise(login);
    Frame();
    EXPECT_EQ(ready, 1);
    const HttpRequest& asked = standin.web.last;
    EXPECT_EQ(asked.path, "platform/optimize/v3/assignments");
    EXPECT_EQ(asked.headers.at("authorization"), "token " + login.corvane.xtoken);
    EXPECT_EQ(asked.headers.at("network-id") + ' ' + asked.headers.at("app-id") + ' ' + asked.headers.at("client-id"),
              "48 1 3");
    EXPECT_EQ(standin.web.platform.asked.front(),
              R"({"appId":"1","clientId":3,"debug":false,"xid":"1001","assignments":[{"experiment":"ccpa_all_games"},)"
              R"({"experiment":"regional_age_gate"},{"experiment":"pellora_game_config"},)"
              R"({"experiment":"tapjoy_promo_multipliers"}],"environment":"staging",)"
              R"("includeGamewideExperiments":false,"attributes":{}})");
    EXPECT_TRUE(experiments.CcpaExperiment.ShouldShowEnableData());
    EXPECT_TRUE(experiments.CcpaExperiment.ProhibitsSdk());
    EXPECT_TRUE(ageGate.RequiresAgeVerification());
    EXPECT_EQ(ageGate.AgeRanges().size(), 2);
    EXPECT_EQ(experiments.GameConfigExperiment.InterstitialDailyCap, 7);
    EXPECT_EQ(experiments.GameConfigExperiment.InterstitialGameCountInterval, 2);
    EXPECT_EQ(GameConfigExperiment(prefs).InterstitialDailyCap, 7) << "also after a restart";
    EXPECT_EQ(experiments.TapjoyPromoMultipliersExperiment.TapjoyPromoCurrencyType, TapjoyPromoCurrencyType::chip);
    EXPECT_EQ(experiments.TapjoyPromoMultipliersExperiment.TapjoyPromoMultiplierAmount, 3);

    experiments.OnApplicationFocusChange(true);
    Frame();
    EXPECT_EQ(ready, 1);
    Assign("ccpa_all_games", "OptedIn");
    experiments.SetCcpaTrigger(); // the player opens the page, and comes back
    experiments.OnApplicationFocusChange(false);
    experiments.OnApplicationFocusChange(true);
    Frame();
    EXPECT_EQ(ready, 2);
    EXPECT_FALSE(experiments.CcpaExperiment.ProhibitsSdk());
}

TEST_F(CorvaneServicesTest, ARefusedLoginLeavesTheIdentityOfTheLastOne) {
    const WebLoginResponse login = LogIn();
    events.webLoggedIn.Raise(login);
    Frame();
    const QString xid = QString::number(login.corvane.xid);
    EXPECT_EQ(corvane.GetXidFromCache(), xid);
    EXPECT_EQ(corvane.GetXTokenFromCache(), login.corvane.xtoken);
    EXPECT_FALSE(prefs.GetString("XTokenPrefsKey").contains(login.corvane.xtoken));

    events.webLoggedIn.Raise({});
    Frame();
    EXPECT_EQ(corvane.GetXid(), "");
    EXPECT_EQ(corvane.GetXidFromCache(), xid);
    EXPECT_EQ(platform.Session()->Xid().ToString(), xid);
}

TEST_F(CorvaneServicesTest, WhatAPlayerHasForbiddenIsNotTakenForTheNextOnesWish) {
    Assign("ccpa_all_games", "OptedOut");
    WebLoginResponse login = LogIn();
    events.webLoggedIn.Raise(login);
    ++login.corvane.xid;
    events.webLoggedIn.Raise(login);
    int ready = 0;
    experiments.OnExperimentsReady.Subscribe(lifetime, [&ready] { ++ready; });
    Frame();
    EXPECT_EQ(ready, 1);
    EXPECT_EQ(prefs.GetString("ccpaOptedOutKey-{0}"), QString(R"({"ids":[%1]})").arg(login.corvane.xid));
}

TEST_F(CorvaneServicesTest, NothingOfAPlayerIsLeftForTheNextOne) {
    WebLoginResponse login = LogIn();
    events.webLoggedIn.Raise(login);
    experiments.OnLogout(); // while the experiments are still on their way
    ageGate.Reset();
    Frame();
    EXPECT_FALSE(ageGate.IsInitialized());

    ++login.corvane.xid;
    login.corvane.xtoken.clear();
    events.webLoggedIn.Raise(login);
    EXPECT_FALSE(platform.Session());
    Frame();
    EXPECT_TRUE(ageGate.IsInitialized());
    EXPECT_EQ(TakeLog().size(), 1) << "the platform answers only whom it knows";
}

TEST_F(CorvaneServicesTest, WithoutThePlatformNobodyWaitsForTheAgeGate) {
    const WebLoginResponse login = LogIn();
    standin.web.server.isRefusing = true;
    events.webLoggedIn.Raise(login);
    Play(11s);
    EXPECT_TRUE(ageGate.IsInitialized());
    EXPECT_FALSE(ageGate.RequiresAgeVerification());
    EXPECT_FALSE(experiments.AreExperimentsReady());
}
