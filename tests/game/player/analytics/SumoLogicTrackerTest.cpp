#include "game/player/analytics/MobileSumoLogicTracker.h"
#include "sdk/core/json/Json.h"
#include "sdk/core/storage/Preferences.h"
#include "sdk/core/threading/TimeUtil.h"
#include "standin/web/HttpServer.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

TEST(SumoLogicTrackerTest, OnlyTheFirstTwoSessionsOfAVersionTellTheirSteps) {
    FrameClock clock;
    QStringList steps;
    HttpServer collector([&steps](const HttpRequest& request) {
        const JsonValue body = Json::Deserialize(request.body);
        steps += body.As<JsonObject>()->GetString("counter") + body.As<JsonObject>()->GetString("cumulative_ts");
        return HttpResponse{200};
    });
    Preferences preferences;
    const DeviceInfo device(preferences, "okey", "1.0.0");
    WebClient client;
    Prefs prefs("");
    const QDateTime start = QDateTime::fromString("2026-01-02T03:04:05Z", Qt::ISODate);
    const auto play = [&](bool reachesLobby, int seconds = 3) {
        steps.clear();
        TimeUtil::Override(start.addSecs(seconds));
        MobileSumoLogicTracker tracker(client, prefs, device, collector.Url() + "/receiver");
        tracker.OnAppStarted(start, true);
        tracker.OnWebLogin();
        tracker.OnWebLogin();
        tracker.OnVendorLogin("facebook", "");
        if (reachesLobby)
            tracker.OnMainView();
        else
            tracker.OnGameServerLogin("7");
        tracker.OnSuccessfulLogin();
        for (int i = 0; i < 10; ++i)
            Frame();
        steps.sort();
        return steps.join(' ');
    };
    EXPECT_EQ(play(true), "game_launch lobby_seen3 php_login3");
    EXPECT_EQ(play(false, 60), "game_launch java_login php_login");
    EXPECT_EQ(play(true), "");
    TimeUtil::Override({});
}
