#include "game/player/LoginFlow.h"
#include "game/player/analytics/Analytics.h"
#include "sdk/core/storage/Preferences.h"
#include "standin/Standin.h"
#include "standin/web/TestFacebook.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

struct Telemetry : TrackServiceBase {
    void LogCount(const TrackCount& count) override { told += count.Counter; }
    void LogAssociate(const TrackAssociation& association) override { told += association.Attribute; }

    QStringList told;
};

class LoginFlowTest : public testing::Test, public IGuestIdentityPopupHandler {
protected:
    LoginFlowTest() { facebook.SetFacebookService(std::make_unique<TestFacebook>()); }

    std::optional<LoginOutcome> LogIn(LoginType type = LoginType::Guest, std::chrono::milliseconds longest = 25s) {
        LoginFlow flow(parts, type);
        std::optional<LoginOutcome> outcome;
        Watch(flow.Run(), &outcome);
        for (const auto end = clock.Now() + longest; !outcome && clock.Now() < end;)
            Frame();
        return outcome;
    }
    Task<bool> ShowLinkIdentityPopup() override {
        ++questions;
        co_return wantsToLink;
    }
    Task<QString> ShowAccountSelectionPopup(ExistingGuestUser remoteUser) override { co_return remoteUser.device_id; }
    Task<void> ShowAccountNotSaved() override { co_return; }
    Task<QString> SignInAtGames() { co_return "player of " + gamesPlayer; }
    Task<void> Watch(Task<LoginOutcome> task, std::optional<LoginOutcome>* outcome) { *outcome = co_await task; }

    ErrorType ErrorOfLogin() {
        const auto outcome = LogIn();
        EXPECT_TRUE(outcome && outcome->Error);
        EXPECT_TRUE(cache.GetLoginData().Hash.isEmpty());
        EXPECT_FALSE(game.IsConnected());
        return outcome && outcome->Error ? outcome->Error->Type : ErrorType::Default;
    }

    FrameClock clock;
    Standin standin{{}};
    Preferences preferences;
    Prefs prefs{""};
    DeviceInfo device{preferences, "okey", "1.0.0"};
    SecretBox secrets{""};
    LoginService cache{prefs, secrets};
    DeviceIdManager deviceIds{prefs, device};
    FacebookManager facebook{prefs};
    AppleAuthenticationManager apple;
    WebClient client;
    WebService web{client, standin.servers};
    GdprService gdpr{client, standin.servers};
    AgeGateExperiment ageGate{prefs};
    GameService game;
    CurrentUser user;
    GuestIdentityPlatform identity{web, prefs, deviceIds, user};
    LoginParts parts{web, game, cache, user, prefs, deviceIds, device, facebook, apple, identity, gdpr, ageGate};
    int questions = 0;
    bool wantsToLink = false;
    QString gamesPlayer = "a";

public:
    Lifetime lifetime;
};

} // namespace

TEST_F(LoginFlowTest, AGuestIsFoundAgainByHisDevice) {
    int loads = 0;
    parts.firstLoads = [&] {
        ++loads;
        return std::vector<Task<bool>>();
    };
    const auto first = LogIn();
    ASSERT_TRUE(first && !first->Error);
    const QString id = user.UserId;
    EXPECT_LT(id.toLongLong(), -4);
    EXPECT_EQ(user.Name, "Misafir1001");
    EXPECT_EQ(prefs.GetString("PrefKeyUserId"), id);
    EXPECT_FALSE(first->Login.MenuItems.empty());

    standin.web.asked.clear();
    game.SilentDisconnect();
    EXPECT_FALSE(LogIn()->Error);
    EXPECT_TRUE(standin.web.asked.empty()) << "after a short absence the last web login still counts";
    EXPECT_EQ(loads, 1) << "and so does what was loaded with it";

    cache.ClearCache();
    game.SilentDisconnect();
    EXPECT_FALSE(LogIn()->Error);
    EXPECT_EQ(standin.web.asked, std::vector<QString>{"POST login"});
    EXPECT_EQ(user.UserId, id);
}

TEST_F(LoginFlowTest, EveryFailureHasItsReason) {
    standin.web.refusal = {{"status", false}, {"message", "no"}, {"error", "x"}, {"code", 12}};
    EXPECT_EQ(ErrorOfLogin(), ErrorType::RestError);
    standin.web.refusal["show_data_request_url"] = true;
    EXPECT_EQ(ErrorOfLogin(), ErrorType::RestrictedDevice);
    standin.web.refusal["code"] = 13;
    EXPECT_EQ(ErrorOfLogin(), ErrorType::FacebookLimitError);
    standin.web.refusal = {{"status", true}, {"gdpr", JsonObject{{"current_status", 2}}}};
    EXPECT_EQ(ErrorOfLogin(), ErrorType::GdprNotCompliant);
    standin.web.refusal = {};

    standin.web.server.isRefusing = true;
    EXPECT_EQ(ErrorOfLogin(), ErrorType::RestError);
    standin.web.server.isRefusing = false;
    standin.games.isSilent = true;
    const auto begin = clock.Now();
    EXPECT_EQ(ErrorOfLogin(), ErrorType::Default);
    EXPECT_LT(clock.Now() - begin, 10s) << "nobody waits for a connection that is gone";
    TakeLog(); // the connection was slow
    standin.games.isSilent = false;
    standin.games.ban = "Not you";
    EXPECT_EQ(ErrorOfLogin(), ErrorType::Ban);
    standin.games.ban.clear();
    EXPECT_FALSE(LogIn()->Error);
}

TEST_F(LoginFlowTest, AFeatureThatDoesNotLoadKeepsNobodyOut) {
    TaskSource<bool> refused;
    refused.Set(false);
    TaskSource<bool> broken;
    broken.Fail(std::make_exception_ptr(std::runtime_error("broken")));
    const TaskSource<bool> silent;
    parts.firstLoads = [&] { return std::vector{refused.GetTask(), broken.GetTask(), silent.GetTask()}; };
    const auto outcome = LogIn(LoginType::Guest, 25s);
    EXPECT_TRUE(outcome && !outcome->Error);
    EXPECT_EQ(TakeLog().filter("Not all features have loaded").size(), 1);
}

TEST_F(LoginFlowTest, ReportsBeginWithWhoThePlayerIs) {
    AnalyticsRecorder engine;
    Telemetry telemetry;
    const Analytics analytics(engine, telemetry, user, device);
    ASSERT_FALSE(LogIn()->Error);
    EXPECT_EQ(telemetry.told.first(3), QStringList({"snuid_device_mapping", "connection", "app_opened"}));
}

TEST_F(LoginFlowTest, TheSocialNetworkMayBeOutOfReach) {
    ASSERT_FALSE(LogIn(LoginType::Facebook)->Error);
    const QString id = user.UserId;
    EXPECT_TRUE(cache.GetFPT("4711")) << "the token of that sign-in";
    EXPECT_FALSE(prefs.GetString("PrefKeyFPT").contains("secret"));

    user = {};
    cache.ClearCache();
    game.SilentDisconnect();
    facebook.IsReachable = false;
    ASSERT_FALSE(LogIn(LoginType::Facebook)->Error);
    EXPECT_EQ(user.UserId, id);
}

TEST_F(LoginFlowTest, ALogoutLeavesNothingForTheNextPlayer) {
    int logouts = 0;
    parts.onLogout = [&] { ++logouts; };
    ASSERT_FALSE(LogIn(LoginType::Facebook)->Error);
    EXPECT_TRUE(facebook.IsPreviouslyLoggedIn());
    const QString id = user.UserId;
    parts.LogOut();
    EXPECT_EQ(logouts, 1);
    EXPECT_FALSE(facebook.IsPreviouslyLoggedIn());
    EXPECT_FALSE(prefs.HasKey("PrefKeyUserId"));
    EXPECT_EQ(facebook.FbUserIdForFakeLogin(), id) << "while the network is out of reach he still comes in";
}

TEST_F(LoginFlowTest, WithAppleOnlyWhereThereIsSuchASignIn) {
    EXPECT_EQ(LogIn(LoginType::Apple)->Error->Type, ErrorType::SiwaCancelled);
    EXPECT_TRUE(standin.web.asked.empty());
}

TEST_F(LoginFlowTest, AGuestFindsHisChipsAgainOnAnotherDevice) {
    identity.handler = this;
    ASSERT_FALSE(LogIn()->Error);
    EXPECT_EQ(questions, 0) << "there is no games service";

    identity.signIn = [this] { return SignInAtGames(); };
    const auto comeAgain = [&] {
        cache.ClearCache();
        game.SilentDisconnect();
        EXPECT_FALSE(LogIn()->Error);
        return user.UserId;
    };
    const QString first = comeAgain();
    EXPECT_EQ(questions, 1);
    comeAgain();
    EXPECT_EQ(questions, 1) << "he has refused just now";

    prefs.DeleteKey("LinkGuestIdentityCancelDate");
    wantsToLink = true;
    EXPECT_EQ(comeAgain(), first);
    EXPECT_TRUE(deviceIds.FromCache());
    const QString linked = deviceIds.DeviceId();

    prefs.DeleteKey("GuestLoginDeviceId");
    device.DeviceUniqueIdentifier = "another device";
    EXPECT_EQ(comeAgain(), first);
    EXPECT_EQ(deviceIds.DeviceId(), linked);
    EXPECT_EQ(questions, 3);
}
