#include "game/player/FacebookService.h"

#include "standin/web/TestFacebook.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

template <class Result> ErrorType TypeOf(const Task<Result>& task) { return ResultOf(task).value_or(Error()).Type; }

} // namespace

TEST(FacebookService, JudgesEachAnswerToASignIn) {
    struct Case {
        std::optional<FacebookAnswer> answer;
        ErrorType type;
        int lines;
    };
    for (const auto& [answer, type, lines] :
         {Case{std::nullopt, ErrorType::Default, 1},
          {FacebookAnswer{.Error = "secret", .Raw = R"({"error": {"code": 190}})"}, ErrorType::FacebookSdkError, 1},
          {FacebookAnswer{.IsCancelled = true}, ErrorType::FacebookLoginCancelled, 0}}) {
        const FrameClock clock;
        TestFacebookSdk sdk;
        FacebookService network(sdk, {});
        sdk.nextLogin = answer;
        EXPECT_EQ(TypeOf(network.Login()), type);
        EXPECT_EQ(network.GetAccessToken(), "");
        const QStringList log = TakeLog();
        EXPECT_EQ(log.size(), lines);
        EXPECT_FALSE(log.join(' ').contains("secret"));

        sdk.nextLogin = FacebookAnswer{.Raw = "{}"};
        EXPECT_FALSE(ResultOf(network.Login()));
        sdk.nextLogin = answer;
        EXPECT_FALSE(ResultOf(network.Login())) << "the player is signed in already";
        EXPECT_EQ(TypeOf(network.GetReadPermission("user_friends")), type);
        EXPECT_FALSE(network.HasPermission("user_friends"));
        TakeLog();
    }
}

TEST(FacebookService, KnowsWhoIsSignedInAndHisFriends) {
    const FrameClock clock;
    TestFacebookSdk sdk;
    FacebookService network(sdk, {"https://graph", "123", "abc"});
    EXPECT_TRUE(ResultOf(network.FetchUserProfile()).Error);
    ResultOf(network.Login());
    EXPECT_EQ(ResultOf(network.FetchUserProfile()).User.Name, "Test Player");
    ResultOf(network.FetchUserProfile());
    EXPECT_EQ(sdk.questions, 1);

    EXPECT_FALSE(ResultOf(network.FetchUserFriends())) << "without the permission";
    EXPECT_FALSE(ResultOf(network.GetReadPermission(FacebookManager::FriendsPermission)));
    sdk.friends.Raw = "nonsense";
    EXPECT_FALSE(ResultOf(network.FetchUserFriends()));
    sdk.friends.Raw = R"({"data": [{"id": "5", "name": "Ali"}, {"id": 6}]})";
    EXPECT_TRUE(ResultOf(network.FetchUserFriends()));
    EXPECT_TRUE(ResultOf(network.FetchUserFriends()));
    EXPECT_EQ(network.GetRoster(), std::vector<int64_t>({5, 6}));
    EXPECT_EQ(sdk.questions, 3);
    EXPECT_FALSE(TakeLog().join(' ').contains("Ali"));
    network.Logout();
    EXPECT_TRUE(network.GetRoster().empty());

    EXPECT_EQ(network.GetProfilePictureUrl("5", 128),
              "https://graph/5/picture?width=128&height=128&fields=picture&access_token=123%7Cabc");
}

TEST(FacebookService, ATokenThatIsNoLongerAcceptedIsGivenBack) {
    for (const auto& [code, isKept] : {std::pair(190, false), {4, true}}) {
        const FrameClock clock;
        TestFacebookSdk sdk;
        FacebookService network(sdk, {});
        ResultOf(network.Login());
        sdk.profile = {.Error = "refused", .Raw = QString(R"({"error": {"code": %1}})").arg(code).toUtf8()};
        EXPECT_TRUE(ResultOf(network.FetchUserProfile()).Error);
        EXPECT_EQ(!network.GetAccessToken().isEmpty(), isKept) << code;
        TakeLog();
    }
}

TEST(FacebookService, NobodyWaitsForEverForASilentNetwork) {
    const FrameClock clock;
    TestFacebookSdk sdk;
    FacebookService network(sdk, {});
    ResultOf(network.Login());
    ResultOf(network.GetReadPermission(FacebookManager::FriendsPermission));
    sdk.isSilent = true;
    const auto init = network.Init();
    const auto profile = network.FetchUserProfile();
    const auto friends = network.FetchUserFriends();
    const auto permission = network.GetReadPermission("email");
    Play(11s);
    EXPECT_EQ(TypeOf(init), ErrorType::FacebookSdkError);
    EXPECT_TRUE(ResultOf(profile).Error);
    EXPECT_FALSE(ResultOf(friends));
    EXPECT_FALSE(permission.HasEnded()) << "the player may be reading";
    sdk.LogOut();
    const auto login = network.Login();
    Frame(5min);
    EXPECT_TRUE(ResultOf(permission));
    EXPECT_TRUE(ResultOf(login));
    TakeLog();
}

TEST(FacebookService, AnInvitationNeedsSomebodyToInvite) {
    const FrameClock clock;
    TestFacebookSdk sdk;
    FacebookService network(sdk, {});
    EXPECT_FALSE(ResultOf(network.SendAppRequest("", {}, "")));
    sdk.invitation.Recipients.clear();
    EXPECT_EQ(TypeOf(network.SendAppRequest("", {}, "")), ErrorType::FacebookInviteListEmpty);
    sdk.invitation.IsCancelled = true;
    EXPECT_EQ(TypeOf(network.SendAppRequest("", {}, "")), ErrorType::FacebookInviteCancelled);
    sdk.invitation.Error = "offline";
    EXPECT_EQ(TypeOf(network.SendAppRequest("", {}, "")), ErrorType::FacebookSdkError);
    TakeLog();
}
