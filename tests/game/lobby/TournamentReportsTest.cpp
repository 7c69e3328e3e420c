/*
 * Sends tournament reports for one room through the analytics classes into a HeardReports and
 * compares all that was said, in order, with one list. A report that is missing, doubled or moved
 * therefore fails the test as much as a wrong field does.
 */
#include "game/lobby/TournamentReports.h"

#include "game/player/CurrentUser.h"
#include "game/player/analytics/Analytics.h"
#include "sdk/analytics/AnalyticsService.h"
#include "sdk/core/storage/Preferences.h"
#include "support/Frames.h"
#include "support/HeardReports.h"

#include <gtest/gtest.h>

TEST(TournamentReports, TellWhereThePlayerStandsAndWhatHeDoes) {
    const FrameClock clock;
    Preferences preferences;
    const DeviceInfo device{preferences, "okey", "1.0.0"};
    CurrentUser user;
    user.Chips = 800;
    user.Tickets = 60;
    user.Level = 14;
    // These eight fields are joined by bars in this order, and an empty one leaves its bars
    // standing. In the line for play, class is the 4 wins, family the 2 losses, genus begins with
    // chips, tickets and level, and attribute is the tournament count of 7.
    HeardReports heard{{"counter", "kingdom", "phylum", "class", "family", "genus", "value", "attribute"}};
    AnalyticsService engine{{}, heard, preferences, device};
    // The reports are not handed this object, so it has to exist before the first of them is
    // called.
    const Analytics analytics{engine, heard, user, device};
    TournamentRoomDetail room({.RoomId = 33, .MaxLossCount = 3});
    TournamentDetail run;
    run.WinCount = 4;
    run.LossCount = 2;
    run.TournamentCount = 7;
    // The row for 4 wins gives the 450 that is reported when the reward is claimed and when the
    // table begins.
    run.RoomAwards = {{1, 100}, {2, 200}, {3, 300}, {4, 450}};
    room.SetTournamentProgressDetail(run);
    const GameData table{.IsHelpGame = true, .MaxRound = 5};

    // Without a room the report is still sent, with the room's name and the tournament count left
    // empty.
    TournamentReports::OnOpened(nullptr);
    TournamentReports::OnOpened(&room);
    // The last argument chooses between join_click for false and join_success for true.
    TournamentReports::OnJoined(room, TournamentJoinRoomFeeType::GoldKey, 3, false);
    TournamentReports::OnJoined(room, TournamentJoinRoomFeeType::GoldKey, 3, true);
    TournamentReports::OnPlayPressed(room);
    TournamentReports::OnCancelPressed(room);
    TournamentReports::OnGameStarted(room);
    TournamentReports::OnGameEnded(room, GameEndState::leave);
    TournamentReports::OnRetry(room, TournamentEventRetry::accept, 6);
    TournamentReports::OnRewardClaimed(room);
    TournamentReports::OnBid(room, TournamentEventStartBid::entered_for_challenge, 8);
    // The winning bid of 9 is already taken off the tickets in this report: 60 becomes 51, though
    // user itself still has 60.
    TournamentReports::OnFirstTurn(room, TournamentEventStartBid::won_first_place, 9, user);
    TournamentReports::OnTableBegan(room, table, 99);
    TournamentReports::OnTableEnded(room, table, 99, GameEndState::win);
    const QString room33 = "tournament|Esli Profesyoneller|";
    const QString balances = "|800:60:14::0:0|";
    const QString table99 = "|5:yardimli:katlamasiz:tek" + balances;
    EXPECT_EQ(
        heard.said,
        QStringList({"tournament||ping||" + balances + "0|", room33 + "ping||" + balances + "0|7",
                     room33 + "join_click||GoldKey:3" + balances + "0|7",
                     room33 + "join_success||GoldKey:3" + balances + "0|7", room33 + "play|4|2" + balances + "0|7",
                     room33 + "cancel_play|4|2" + balances + "0|7", room33 + "game_start|4|2" + balances + "0|7",
                     room33 + "game_end|4|leave:2" + balances + "0|7", room33 + "retry|4|accept" + balances + "6|7",
                     room33 + "tournament_end|4|450" + balances + "0|7",
                     room33 + "bet_for_first_place|4|entered_for_challenge" + balances + "8|7",
                     room33 + "bet_for_first_place|4|won_first_place|800:51:14|9|7",
                     "game_start|event|Esli Profesyoneller|play" + table99 + "450|99",
                     "game_end|event|Esli Profesyoneller|win" + table99 + "0|99"}));
}
