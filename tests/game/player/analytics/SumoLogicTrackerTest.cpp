/*
 * Checks the login steps that MobileSumoLogicTracker posts as JSON to a collector, here a local
 * HttpServer. Each On call reports one step with its time, the device and, where it applies, the
 * seconds since the start. One test compares the bodies whole, the other which steps are told at
 * all. The number of sessions is kept in prefs, so trackers built one after another on the same
 * Prefs count as successive sessions.
 */
#include "game/player/analytics/MobileSumoLogicTracker.h"
#include "sdk/core/json/Json.h"
#include "sdk/core/storage/Preferences.h"
#include "sdk/core/threading/TimeUtil.h"
#include "standin/web/HttpServer.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

TEST(SumoLogicTrackerTest, AStepTellsWhoTookItWhenAndWhere) {
    FrameClock clock;
    // These fields stand side by side in every body and are shortened to "(device)" below. The
    // replacement works on the exact text, so a changed value or order makes the comparison fail.
    const QByteArray common = R"("os":"system","device_name":"model","conn":"Unknown","device_id":"device",)"
                              R"("build_number":"100","user_type":"new")";
    std::string steps = "\n";
    HttpServer collector([&](const HttpRequest& request) {
        JsonObject body = *Json::Deserialize(request.body).As<JsonObject>();
        // The session id cannot be known beforehand, so only its length is checked before it is
        // taken out of the body.
        EXPECT_EQ(body.GetString("session").size(), 36);
        body.Remove("session");
        steps += Json::Serialize(body).replace(common, "(device)").toStdString() + '\n';
        return HttpResponse{200};
    });
    Preferences preferences;
    DeviceInfo device(preferences, "okey", "1.0.0");
    device.OperatingSystem = "system";
    device.DeviceModel = "model";
    device.DeviceUniqueIdentifier = "device";
    WebClient client;
    Prefs prefs("");
    const QDateTime start = QDateTime::fromString("2026-01-02T13:04:05Z", Qt::ISODate);
    // The steps happen 7.5 seconds after the start, at 13:04:12.5. The field ts drops the half
    // second and cumulative_ts keeps it. The launch bears the time of the start itself and has no
    // cumulative_ts.
    TimeUtil::Override(start.addMSecs(7'500));
    MobileSumoLogicTracker tracker(client, prefs, device, collector.Url() + "/receiver");
    tracker.OnAppStarted(start, true);
    // A frame after each step sends it before the next one, so the bodies arrive in the order of
    // the calls.
    Frame();
    tracker.OnVendorLogin("facebook", "no");
    Frame();
    tracker.OnWebLogin();
    Frame();
    tracker.OnGameServerLogin("");
    Frame();
    tracker.OnSuccessfulLogin();
    Frame();
    TimeUtil::Override({});
    EXPECT_EQ(steps, R"(
{"counter":"game_launch","ts":"01/02/2026 13:04:05",(device),"step":"1"}
{"counter":"vendor_login","ts":"01/02/2026 13:04:12",(device),"cumulative_ts":"7.5","sdk_name":"facebook",)"
                     R"("step":"4","result":"error","error_code":"no"}
{"counter":"php_login","ts":"01/02/2026 13:04:12",(device),"cumulative_ts":"7.5","result":"success","step":"5"}
{"counter":"java_login","ts":"01/02/2026 13:04:12",(device),"cumulative_ts":"7.5","step":"6","result":"success"}
{"counter":"login_time","ts":"01/02/2026 13:04:12",(device),"cumulative_ts":"7.5","result":"7.5","step":"8"}
)");
}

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
    // Plays one session on the shared prefs. The second OnWebLogin and the vendor login after it
    // add nothing to the result, and neither does OnSuccessfulLogin once the lobby has been seen
    // or the game server login has failed.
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
        // No frames pass between the steps here, so the order of arrival is not relied on.
        steps.sort();
        return steps.join(' ');
    };
    EXPECT_EQ(play(true), "game_launch lobby_seen3 php_login3");
    // A step 60 seconds after the start comes without cumulative_ts, hence the bare names; after 3
    // seconds it was there.
    EXPECT_EQ(play(false, 60), "game_launch java_login php_login");
    EXPECT_EQ(play(true), "");
    TimeUtil::Override({});
}
