#include "game/lobby/GameReports.h"

#include "game/messages/GameMessages.h"
#include "game/player/analytics/Analytics.h"
#include "sdk/analytics/AnalyticsService.h"
#include "sdk/core/storage/Preferences.h"
#include "support/Frames.h"
#include "support/HeardReports.h"

#include <gtest/gtest.h>

namespace {

class GameReportsTest : public testing::Test {
protected:
    GameReportsTest() { user.UserId = "7"; }

    QStringList Said() { return std::exchange(telemetry.said, {}); }
    void Start(GameType mode, bool isNew = true) {
        reports.OnGameStarted(mode, {.Bet = 500, .IsHelpGame = true, .MaxRound = 3},
                              {Player{.UserId = "7", .IsOwner = true}, Player{.UserId = "-2"}}, 99, isNew);
    }
    void End(bool isWinner, int winners) {
        GameResultResponse result;
        result.Players.push_back({.UserId = "7", .IsWinner = isWinner, .WonChips = 40});
        for (int i = isWinner ? 1 : 0; i < winners; ++i)
            result.Players.push_back({.UserId = "8", .IsWinner = true});
        reports.OnGameResulted({result, false});
    }

    FrameClock clock;
    Preferences preferences;
    DeviceInfo device{preferences, "okey", "1.0.0"};
    CurrentUser user;
    HeardReports telemetry{{"counter", "kingdom", "phylum", "class", "family", "value", "attribute"}};
    AnalyticsService engine{{}, telemetry, preferences, device};
    Analytics analytics{engine, telemetry, user, device};
    GameService game;
    RoomsManager rooms{game};
    GameReports reports{rooms, user};
};

} // namespace

TEST_F(GameReportsTest, TellHowAGameBeganAndEnded) {
    reports.StartFrom(game_start_location::play_now_room);
    Start(GameType::Basic);
    const QString unit = "3:yardimli:katlamasiz:tek";
    EXPECT_EQ(Said(), QStringList({"game_start|classic|:500|play_now_room|" + unit + "|500|99",
                                   "play_now|room|game_start|:500|" + unit + "|0|"}));
    End(true, 1);
    EXPECT_EQ(Said(), QStringList{"game_end|classic|:500|win|" + unit + "|500|99"});
    reports.OnTableLeft(LeaveTableReason::ClientRequest);
    EXPECT_EQ(Said(), QStringList()) << "it had ended";

    Start(GameType::Basic);
    EXPECT_TRUE(Said().join("").contains("|rematch|"));
    Start(GameType::Basic, false);
    EXPECT_EQ(Said(), QStringList()) << "the next round";
    reports.OnTableLeft(LeaveTableReason::PlayTimeout);
    EXPECT_TRUE(Said().join("").contains("|not_active|"));
}

TEST_F(GameReportsTest, ATableHasItsNameBeforeItsFirstGame) {
    const GameData table{.Bet = 700};
    for (const auto& [mode, tournament, name] : {std::tuple{GameType::Basic, "", ":700"},
                                                 {GameType::Voice, "", "700:voiced"},
                                                 {GameType::Risky, "", "risky_101:700"},
                                                 {GameType::Vorid51, "", "risky_51:700"},
                                                 {GameType::Tournament, "master", "master:700"}}) {
        reports.OnTableJoined(mode, table, tournament);
        EXPECT_EQ(reports.RoomPhylum(), name);
    }
}

TEST_F(GameReportsTest, TablesAmongFriendsTellWhoWasThere) {
    reports.SetWatchers(2);
    Start(GameType::Social);
    const QString start = Said().last();
    EXPECT_TRUE(start.startsWith("social_package|game_start|500:encrypted|3:0:1|"));
    EXPECT_TRUE(start.endsWith("|99:")) << "the table's code is not told";
    reports.SetPlayers({Player{.UserId = "7"}, Player{}, Player{.UserId = "8"}, Player{.UserId = "9"}});
    End(true, 2);
    EXPECT_TRUE(Said().last().startsWith("social_package|game_end|500:encrypted|draw:5:False:0|3:"))
        << "who has come meanwhile counts, a free seat does not";
    Start(GameType::Risky);
    EXPECT_EQ(Said(), QStringList()) << "a Risky game is not reported here";
}
