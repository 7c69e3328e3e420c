#include "game/messages/ProfileMessages.h"
#include "game/messages/TournamentMessages.h"
#include "game/social/UserProfilePreferencesManager.h"
#include "standin/web/TestFacebook.h"
#include "support/Frames.h"
#include "support/OneServer.h"
#include "support/RawServer.h"

#include <gtest/gtest.h>

TEST(UserProfilePreferences, KnowWhereEachPictureLies) {
    FrameClock clock;
    OneServer server;
    bool isOpen = true;
    const RawServer web([&isOpen](const QByteArray&) {
        return isOpen ? HttpAnswer(200, R"({"url": "http://pictures/{{id}}.png", "avatars": [{"id": 3}]})")
                      : HttpAnswer(500);
    });
    ServerSettings settings;
    settings.WebUrls[Environment::Production] = web.Url("");
    WebClient client;
    WebService service(client, settings);
    const Prefs prefs("");
    FacebookManager facebook(prefs);
    GameService game;
    CurrentUser user;
    user.UserId = "-50";
    LoginEvents events;
    UserProfilePreferencesManager profiles(events, game, service, facebook, user);
    game.Connect({{"127.0.0.1", server.Port()}});
    Frame();
    LoginResponse login;
    login.UserProfilePreferences = {{-10, "", 3}, {-11, "Ali", -1}, {-12, "", 0}, {-50, "", 3}};
    isOpen = false;
    server.Tell(login);
    Frame();
    EXPECT_EQ(profiles.GetAvatarUrl("-10", 128), "");
    EXPECT_FALSE(TakeLog().isEmpty());
    isOpen = true;
    server.Tell(login); // after a lost connection
    Frame();

    EXPECT_EQ(profiles.GetAvatarUrl("7", 128), "") << "without the network's own SDK";
    facebook.SetFacebookService(std::make_unique<TestFacebook>("http://network/picture"));
    EXPECT_EQ(profiles.GetAvatarUrl("7", 128), "http://network/picture");
    EXPECT_EQ(profiles.GetAvatarUrl("-10", 128), "http://pictures/3.png");
    for (const char* other : {"-11", "-12", "-13", "-50", ""})
        EXPECT_EQ(profiles.GetAvatarUrl(other, 128), "") << other;

    EXPECT_EQ(profiles.NameFormat("-11", "Veli Demir", 2), "Ali") << "the name that the player has given, whole";
    EXPECT_EQ(profiles.NameFormat("-10", "Veli Demir"), "Veli D.");
    EXPECT_EQ(profiles.NameFormat("-10", "Veli Demir", 4), "Vel");

    EXPECT_EQ(profiles.AvatarIds(), std::vector<int32_t>({0, 3}));
    int changes = 0;
    Lifetime lifetime;
    profiles.OnChanged.Subscribe(lifetime, [&] { ++changes; });
    profiles.UpdateUserNickname("-13", "Abi");
    profiles.UpdateUserAvatar("-13", 3);
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(profiles.NameFormat("-13", "Veli Demir"), "Abi");
    EXPECT_EQ(profiles.GetAvatarUrl("-13", 128), "http://pictures/3.png");
    events.loggedOut.Raise();
    EXPECT_EQ(profiles.NameFormat("-13", "Veli Demir"), "Veli D.");
}

// Whatever the server says: nobody wears a frame without owning it.
TEST(UserProfilePreferences, KnowThePlayersOwnFrames) {
    FrameClock clock;
    OneServer server;
    WebClient client;
    const ServerSettings settings;
    WebService service(client, settings);
    const Prefs prefs("");
    const FacebookManager facebook(prefs);
    GameService game;
    const CurrentUser user;
    LoginEvents events;
    UserProfilePreferencesManager profiles(events, game, service, facebook, user);
    game.Connect({{"127.0.0.1", server.Port()}});
    Frame();
    LoginResponse login;
    login.User.UserProfileFramePreferences = {5, {0, 2}};
    server.Tell(login);
    Frame();
    EXPECT_EQ(profiles.SelectedFrameId(), 0);
    EXPECT_TRUE(profiles.OwnsFrame(2));
    server.Tell(ProfileFrameEarnedResponse{{}, {5, {0, 2, 5}}, "tournament", 5});
    Frame();
    EXPECT_EQ(profiles.SelectedFrameId(), 5);
    profiles.UpdateUserFrame(2);
    EXPECT_EQ(profiles.SelectedFrameId(), 2);
    TournamentEnterResponse tournament; // need not name the frames
    tournament.UserProfilePreferences = {{-11, "Ali", -1}};
    server.Tell(tournament);
    Frame();
    EXPECT_EQ(profiles.SelectedFrameId(), 2);
    EXPECT_EQ(profiles.NameFormat("-11", "Veli Demir"), "Ali");
    tournament.User.UserProfileFramePreferences = {5, {0, 5}};
    server.Tell(tournament);
    Frame();
    EXPECT_EQ(profiles.SelectedFrameId(), 5);
    TakeLog();
}
