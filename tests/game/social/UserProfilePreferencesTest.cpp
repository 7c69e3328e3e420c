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
    UserProfilePreferencesManager profiles(game, service, facebook, user);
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

    EXPECT_EQ(profiles.NameFormat("-11", "Veli Demir", 2), "Ali") << "as the player calls him, whole";
    EXPECT_EQ(profiles.NameFormat("-10", "Veli Demir"), "Veli D.");
    EXPECT_EQ(profiles.NameFormat("-10", "Veli Demir", 4), "Vel");
}
