/*
 * Checks what the game reports to telemetry about events, logins and frame times. A test builds an
 * Analytics or an AnalyticsFpsTracker on the shared engine, fills in fields of user, makes the
 * calls and reads the resulting records back from telemetry. Analytics::Track and
 * Analytics::GetUserInfo are static, yet they need a living Analytics object before they have
 * anything to tell. Pings and frame reports fall due with time, so those tests move it on with
 * Play.
 */
#include "game/player/analytics/Analytics.h"
#include "game/player/analytics/AnalyticsFpsTracker.h"
#include "sdk/analytics/AnalyticsService.h"
#include "sdk/core/storage/Preferences.h"
#include "sdk/core/threading/TimeUtil.h"
#include "sdk/core/util/Snid.h"
#include "support/Frames.h"
#include "support/TrackRecorder.h"

#include <gtest/gtest.h>

namespace {

class AnalyticsTest : public testing::Test {
protected:
    FrameClock clock;
    Preferences preferences;
    DeviceInfo device{preferences, "okey", "1.0.0"};
    CurrentUser user;
    TrackRecorder telemetry;
    AnalyticsService engine{{.AppId = "7"}, telemetry, preferences, device};
};

} // namespace

TEST_F(AnalyticsTest, AnEventCarriesItsTaxonomyAndWhatThePlayerHas) {
    // No Analytics exists yet, so this must neither crash nor be kept for later: the count below
    // finds one event, not two.
    Analytics::Track({.Counter = "too early"});
    EXPECT_EQ(Analytics::GetUserInfo(), "");
    Analytics analytics(engine, telemetry, user, device);
    user.Chips = 15'000;
    user.Tickets = 3;
    user.Level = 12;
    user.SilverKeys = 2;
    // The order is chips, tickets, level, VIP points, a 0 and silver keys. VIP points come from a
    // callback, and while it is unset its place stays empty but keeps its colons, so the later
    // fields do not move.
    EXPECT_EQ(Analytics::GetUserInfo(), "15000:3:12::0:2");
    analytics.vipPoints = [] { return 70; };
    EXPECT_EQ(Analytics::GetUserInfoEventUnit().Add("x").ToString(), "15000:3:12:70:0:2:x");

    Analytics::Track({.Counter = "play_now", .Kingdom = "click", .Class = "c", .Genus = "g"});
    const auto counts = telemetry.Of("count");
    ASSERT_EQ(counts.size(), 1);
    EXPECT_EQ(counts[0].GetString("counter"), "play_now");
    // The default of -1 tells a value of 0 that was sent from a value that is missing.
    EXPECT_EQ(counts[0].GetInt("value", -1), 0);
    EXPECT_EQ(counts[0].GetString("kingdom") + counts[0].GetString("class") + counts[0].GetString("genus"), "clickcg");
    EXPECT_FALSE(counts[0].Contains("phylum"));
}

TEST_F(AnalyticsTest, ALoginTellsWhoItIsAndBeginsThePingsAnew) {
    Analytics analytics(engine, telemetry, user, device);
    engine.OnAppStarted();
    const auto players = [&] { return telemetry.Of("demographic.player_demographics"); };
    // The id with a minus sign makes the login count as Anonymous below, and the number is passed
    // on with its sign.
    user.UserId = "-77";
    user.Name = "Ayse";
    analytics.OnUserAuthenticated(4711);
    EXPECT_TRUE(telemetry.Of("level").empty()) << "nobody has level 0";
    ASSERT_EQ(players().size(), 1);
    EXPECT_EQ(players()[0].GetString("firstName"), "Ayse");
    EXPECT_FALSE(players()[0].Contains("age"));
    const auto associations = telemetry.Of("associate");
    ASSERT_EQ(associations.size(), 1);
    EXPECT_EQ(associations[0].GetInt("value2"), static_cast<int32_t>(Snid::Anonymous));
    EXPECT_EQ(associations[0].GetInt("value3"), -77);
    EXPECT_EQ(associations[0].GetInt("xid"), 4711);
    Play(1s);
    EXPECT_EQ(telemetry.counts["ping"], 1);
    user.AgeMax = 17;
    user.Level = 3;
    analytics.OnUserAuthenticated(4711);
    // AgeMax is what goes out as the age; while it was not set, the first login left the field out
    // altogether.
    EXPECT_EQ(players()[1].GetInt("age"), 17);
    EXPECT_EQ(telemetry.Of("level")[0].GetInt("level"), 3);
    // The count rises from 1 to 3, so the second login and the 302 seconds after it bring two more
    // pings.
    Play(302s);
    EXPECT_EQ(telemetry.counts["ping"], 3);
}

TEST_F(AnalyticsTest, WhoeverLogsInIsReportedWhole) {
    // A fixed clock lets the expected text hold literal times. The same moment appears as
    // 1700000000 in the records with a version and as 1700000000000, in milliseconds, in the
    // others.
    TimeUtil::Override(TimeUtil::TimestampToDateTime(1'700'000'000));
    Analytics analytics(engine, telemetry, user, device);
    analytics.deviceId = [] { return "device"; };
    engine.OnAppStarted();
    user.UserId = "77";
    user.Name = "Ayse Y.";
    user.FirstName = "Ayse";
    user.LastName = "Yilmaz";
    user.Email = "ayse@example.com";
    user.IpAddress = "10.0.0.7";
    user.AgeMax = 34;
    user.Level = 12;
    // Drops what the start of the app has recorded, so that the expected text begins with the
    // login.
    telemetry.records.clear();
    analytics.OnUserAuthenticated(4711);
    // Gives the first ping time to go out before the two terms of service events, which fixes its
    // place in the expected order.
    Play(1s);
    Analytics::OnTosShown();
    Analytics::OnTosAccepted();
    TimeUtil::Override({});
    // The session id is replaced by a fixed word, as the text could not name it beforehand.
    EXPECT_EQ(telemetry.TakeLines({{engine.SessionId(), "session"}}), R"(
demographic.player_demographics 1.0.0 "age":34,"clientDeviceTs":1700000000,"email":"ayse@example.com",
   "firstName":"Ayse","ip":"10.0.0.7","lastName":"Yilmaz"
associate "attribute":"snuid_device_mapping","value1":"device","clientDeviceTs":1700000000000,"value2":1,
   "value3":77,"value4":"device","xid":4711
level "level":12,"clientDeviceTs":1700000000000
count "counter":"ping","clientDeviceTs":1700000000000,"value":1,"kingdom":"100","phylum":"device",
   "family":"session"
count.terms_of_service 1.0.0 "clientDeviceTs":1700000000,"counter":"TOS","kingdom":"view"
count.terms_of_service 1.0.0 "clientDeviceTs":1700000000,"counter":"TOS","kingdom":"accept"
)");
}

TEST_F(AnalyticsTest, OneFrameInThreeIsReportedWithItsPhase) {
    const PerformanceSystem performance(160);
    const AnalyticsFpsTracker tracker(engine, performance);
    engine.OnAppStarted();
    QStringList said;
    engine.hooks.TrackFrameTime.Subscribe(
        engine.lifetime, [&](GamePhase phase, const QString& userData, double length) {
            said += NameOf(phase) + ' ' + userData.section(':', 1, 1) + ' ' + QString::number(length);
        });
    // Nine frames of 16 ms are played, 4 then 2 then 3, and each stretch holds one report. The
    // phase in it follows the calls between the stretches: OnStartInteractive ends the loading,
    // and SetGamePhase has to come before the next OnStartInteractive for the last report to say
    // InGame.
    Play(16ms * 4);
    AnalyticsFpsTracker::OnStartInteractive();
    Play(16ms * 2);
    AnalyticsFpsTracker::SetGamePhase(EGamePhase::Game);
    AnalyticsFpsTracker::OnStartInteractive();
    Play(16ms * 3);
    EXPECT_EQ(said, (QStringList{"InAppStartLoading Highest 16", "InMainMenu Highest 16", "InGame Highest 16"}));
}
