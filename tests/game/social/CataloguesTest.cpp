/*
 * Checks that the lists of gifts, frames and achievements are fetched from the web only when the
 * login names a version that is not the kept one. The login events start the fetch, the web server
 * notes which list was asked for, and the lists stay in prefs for the next Catalogues object. The
 * end also checks that a message from the game server about a completed achievement is matched
 * with its entry in the list.
 */
#include "game/social/Catalogues.h"

#include "game/foundation/web/LoginRecords.h"
#include "game/messages/ProfileMessages.h"
#include "support/Frames.h"
#include "support/OneServer.h"
#include "support/RawServer.h"

#include <gtest/gtest.h>

TEST(Catalogues, AreFetchedWhenTheirVersionIsNew) {
    FrameClock clock;
    OneServer server;
    std::vector<QByteArray> asked;
    bool isOpen = true;
    const RawServer web([&](const QByteArray& request) {
        // Keeps the last part of the path: "GET /x/gifts?v=1" becomes "gifts".
        asked.push_back(request.split('?').front().split('/').back().split(' ').front());
        if (!isOpen)
            return HttpAnswer(500);
        // One answer serves all three requests, as each list reads its own key. The hash is the
        // version under which the list is then kept.
        return HttpAnswer(200, R"({"hash": "1", "gifts": [{"id": 4, "title": "tea", "price": 100}],
                                   "frames": [{"id": 2, "title": "gold"}],
                                   "achievements": [{"id": 9, "title": "first", "type": 2}]})");
    });
    ServerSettings settings;
    settings.WebUrls[Environment::Production] = web.Url("");
    WebClient client;
    WebService service(client, settings);
    Prefs prefs("");
    GameService game;
    // Raises the two login events in this order, as the first brings the versions. The frame lets
    // the requests be made and answered. All three lists get the same version, or none for
    // nullopt.
    const auto logIn = [](LoginEvents& events, const std::optional<QString>& version) {
        WebLoginResponse login;
        login.status = true;
        login.assets = {{version}, {version}, {version}};
        events.webLoggedIn.Raise(login);
        events.loggedIn.Raise({});
        Frame();
    };
    {
        // These Catalogues live only in this block, so the ones built after it have nothing but
        // the shared prefs to start from.
        LoginEvents events;
        const Catalogues catalogues(events, game, prefs, service);
        logIn(events, "1");
        EXPECT_EQ(asked.size(), 3) << "nothing is kept yet";
        EXPECT_EQ(catalogues.gifts.GetGift(4)->price, 100);
        EXPECT_FALSE(catalogues.gifts.GetGift(5));
        EXPECT_TRUE(catalogues.frames.GetFrame(2));
        logIn(events, "1");
        EXPECT_EQ(asked.size(), 3);
    }
    LoginEvents events;
    Catalogues catalogues(events, game, prefs, service);
    logIn(events, "1");
    EXPECT_EQ(asked.size(), 3) << "they are on the device";
    EXPECT_EQ(catalogues.achievements.GetAchievement(9)->type, AchievementType::Silver);
    isOpen = false;
    // A new version makes three more requests, and all of them fail.
    logIn(events, "2");
    EXPECT_EQ(asked.size(), 6);
    EXPECT_TRUE(catalogues.gifts.GetGift(4)) << "the old list stays";
    isOpen = true;
    logIn(events, std::nullopt);
    EXPECT_EQ(asked.size(), 9) << "nobody tells its version";
    TakeLog();
    asked.clear();
    // In each round only one list has the new version "3". The next round names "1" for it again
    // and it is not fetched, because the kept version is the "1" from the web answer and not the
    // "3" from the login.
    for (RemoteAsset RemoteAssets::* renewed :
         {&RemoteAssets::frame, &RemoteAssets::achievement, &RemoteAssets::gift}) {
        WebLoginResponse login;
        login.status = true;
        login.assets = {{"1"}, {"1"}, {"1"}};
        (login.assets.*renewed).hash = "3";
        events.webLoggedIn.Raise(login);
        events.loggedIn.Raise({});
        Frame();
    }
    EXPECT_EQ(asked, std::vector<QByteArray>({"frames", "achievements", "gifts"})) << "each has a version of its own";

    QStringList completed;
    catalogues.achievements.OnAchievementCompleted.Subscribe(
        catalogues.lifetime, [&](const Achievement& achievement) { completed += achievement.title; });
    game.Connect({{"127.0.0.1", server.Port()}});
    Frame();
    // Achievement 8 is not in the list and raises nothing; 9 is there and is raised with its
    // title.
    server.Tell(CompletedAchievementResponse{{}, 8});
    server.Tell(CompletedAchievementResponse{{}, 9});
    Frame();
    EXPECT_EQ(completed, QStringList("first"));
}
