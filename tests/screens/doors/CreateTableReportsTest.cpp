#include "screens/doors/CreateTableReports.h"

#include "game/player/analytics/Analytics.h"
#include "sdk/analytics/AnalyticsService.h"
#include "sdk/core/storage/Preferences.h"
#include "support/Frames.h"
#include "support/HeardReports.h"

#include <gtest/gtest.h>

TEST(CreateTableReports, TellWhatBecameOfATableOfOnesOwn) {
    FrameClock clock;
    Preferences preferences;
    DeviceInfo device(preferences, "okey", "1.0.0");
    CurrentUser user;
    HeardReports telemetry{{"counter", "kingdom", "phylum", "class", "family", "attribute"}};
    AnalyticsService engine{{}, telemetry, preferences, device};
    const Analytics analytics(engine, telemetry, user, device);
    const CreateTableReports reports(
        [] { return AnalyticsEvent{.Counter = "social_package", .Class = "2", .Family = "active:3"}; });
    const auto said = [&] { return std::exchange(telemetry.said, {}); };
    Room room;
    room.RoomId = 5;
    CreateTableRequestModel model{.Bet = 500, .MaxRound = 3, .Inc = true};

    reports.OnCreatePressed(room, model, true);
    reports.OnCreatePressed(room, model, false);
    reports.OnCreated(model.Type, 99);
    const QString table = "|click|5:500|3:yardimsiz:katlamali:tek|";
    EXPECT_EQ(said(), QStringList({"create_table|lobby" + table, "create_table|room" + table}));

    model.Type = CreateTablePopupType::VoiceBasic;
    reports.OnCreatePressed(room, model, false);
    reports.OnCreated(model.Type, 99);
    EXPECT_EQ(said(), QStringList({"create_table|social_package" + table,
                                   "social_package|click|create_table|2:voiced|active:3|",
                                   "social_package|create_table|success|2:voiced|active:3|99"}));

    reports.OnCreated(CreateTablePopupType::Social, 99);
    reports.OnRefused(CreateSocialTableRejectReason::NOT_HAVE_FEATURE);
    reports.OnRefused(CreateSocialTableRejectReason::CHIPS_ARE_LOWER_THAN_BET);
    EXPECT_EQ(said(), QStringList({"social_package|create_table|success|2:encrypted|active:3|:99",
                                   "social_package|create_table|fail_no_package|2:encrypted|active:3|:",
                                   "social_package|create_table|fail_unknown_reason|2:encrypted|active:3|:"}));

    reports.OnTurnedAway(RejectReason::SocialPackageNotAvailable);
    EXPECT_EQ(said(), QStringList({"social_package|create_table|fail_no_package|2:encrypted|active:3|",
                                   "social_package|pop_up|see|create_social_table|fail_no_package|"}));
}
