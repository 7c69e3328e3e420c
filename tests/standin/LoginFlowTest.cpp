#include "game/account/LoginFlow.h"
#include "sdk/core/storage/Preferences.h"
#include "standin/Standin.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

class LoginFlowTest : public testing::Test {
protected:
    std::optional<LoginOutcome> LogIn(LoginType type = LoginType::Guest, std::chrono::milliseconds longest = 25s) {
        LoginFlow flow(parts, type);
        std::optional<LoginOutcome> outcome;
        Watch(flow.Run(), &outcome);
        for (const auto end = clock.Now() + longest; !outcome && clock.Now() < end;)
            Frame();
        return outcome;
    }
    Task<SocialNetwork::SignedIn> SignIn() {
        SocialNetwork::SignedIn signedIn;
        signedIn.User.UserId = 4711;
        signedIn.AccessToken = "t";
        co_return signedIn;
    }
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
    SocialNetwork facebook;
    WebClient client;
    WebService web{client, standin.servers};
    GameService game;
    CurrentUser user;
    LoginParts parts{web, game, cache, user, prefs, deviceIds, device, facebook};

public:
    Lifetime lifetime;
};

} // namespace

TEST_F(LoginFlowTest, AGuestIsFoundAgainByHisDevice) {
    const auto first = LogIn();
    ASSERT_TRUE(first && !first->Error);
    const QString id = user.UserId;
    EXPECT_LT(id.toLongLong(), -4);
    EXPECT_EQ(prefs.GetString("PrefKeyUserId"), id);
    EXPECT_FALSE(first->Login.MenuItems.empty());

    standin.web.asked.clear();
    game.SilentDisconnect();
    EXPECT_FALSE(LogIn()->Error);
    EXPECT_TRUE(standin.web.asked.empty()) << "after a short absence the last web login still counts";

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
    EXPECT_EQ(ErrorOfLogin(), ErrorType::LoginTimeout);
    TakeLog(); // the connection was slow
    standin.games.isSilent = false;
    standin.games.ban = "Not you";
    EXPECT_EQ(ErrorOfLogin(), ErrorType::Ban);
    standin.games.ban.clear();
    EXPECT_FALSE(LogIn()->Error);
}

TEST_F(LoginFlowTest, TheSocialNetworkMayBeOutOfReach) {
    facebook.signIn = [this]() -> Task<SocialNetwork::SignedIn> { return SignIn(); };
    ASSERT_FALSE(LogIn(LoginType::Facebook)->Error);
    const QString id = user.UserId;
    EXPECT_TRUE(cache.GetFPT("4711")) << "the token of that sign-in";
    EXPECT_FALSE(prefs.GetString("PrefKeyFPT").contains("secret"));

    user = {};
    cache.ClearCache();
    game.SilentDisconnect();
    facebook.isReachable = false;
    ASSERT_FALSE(LogIn(LoginType::Facebook)->Error);
    EXPECT_EQ(user.UserId, id);
}
