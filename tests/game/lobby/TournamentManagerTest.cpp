/*
 * Checks the bookkeeping of a tournament run: what a TournamentRoomDetail works out from its room
 * and the reported run, and how a TournamentManager keeps it current from server messages. The
 * first two tests use a room detail alone. The others send messages through a connected
 * GameService, usually entering and joining with BeginRun first, and then look at the active room.
 * A leave counts as a loss only while a game is running, so the order of start, result and leave
 * matters.
 */
#include "game/lobby/TournamentManager.h"

#include "game/player/CurrentUser.h"
#include "sdk/core/threading/TimeUtil.h"
#include "support/Frames.h"
#include "support/OneServer.h"

#include <gtest/gtest.h>

namespace {

TournamentRoom RoomOf(int64_t id, int32_t stages = 12) {
    TournamentRoom room;
    room.RoomId = id;
    room.MinAward = 500;
    room.LevelCount = stages;
    room.MaxLossCount = 3;
    room.IsRetryAvailable = true;
    // Prices for another try, by number of wins: with 1 win the first try costs 2, the second 4,
    // and a third has no price. There is no row for 2 wins, so no try can be bought there.
    room.RetryFees = {{1, {2, 4}}, {3, {6}}};
    return room;
}

TournamentDetail RunOf(int32_t winCount, int32_t lossCount, int32_t retryCount = 0) {
    TournamentDetail run;
    run.WinCount = winCount;
    run.LossCount = lossCount;
    run.RetryCount = retryCount;
    run.RoomAwards = {{1, 1'000}, {2, 2'000}, {3, 3'000}};
    return run;
}

class TournamentManagerTest : public testing::Test {
protected:
    TournamentManagerTest() {
        // This id is the one that TellResult gives to its first row, so isWinner[0] is the result
        // of this player.
        user.UserId = "7";
        server.answer = [](const Envelope& request) {
            return request.Code == PingRequest::Code ? std::vector{Envelope::Of(PingResponse())}
                                                     : std::vector<Envelope>();
        };
        game.Connect({{"127.0.0.1", server.Port()}});
        for (int i = 0; i < 100 && !server.peer; ++i)
            Frame();
        // After the room id come the level and the number of bought tickets, either of which is
        // enough: room 31 asks for level 20 or 5 tickets. The sixth value is the price in silver
        // keys and the seventh in gold keys, so 28 costs 3 silver and 36 costs 3 gold, while 27
        // has neither and is found for a plain ticket.
        login.TournamentJoinRestriction = {{28, 1, 1, 7, 2, 3},
                                           {27, 1, 1, 12, 6},
                                           {36, 10, 1, 7, 2, std::nullopt, 3},
                                           {35, 10, 1, 12, 6},
                                           {31, 20, 5, 12, 6}};
    }
    template <class Message> void Tell(const Message& message) {
        server.Tell(message);
        Frame();
        Frame();
    }
    // Entering comes before joining, because the join names its room by id alone. The log must
    // hold exactly one line here, so a test that logs something earlier has to take it out before
    // this call.
    void BeginRun(int64_t room) {
        TournamentEnterResponse entered;
        entered.Rooms = {RoomOf(28, 7), RoomOf(33), RoomOf(999)};
        Tell(entered);
        EXPECT_EQ(TakeLog().size(), 1) << "nobody knows the last room";
        TournamentJoinRoomResponse joined;
        joined.RoomId = room;
        joined.TournamentDetail = RunOf(1, 0);
        Tell(joined);
    }
    // The four rows carry the same run, so they differ only in the id and the winner flag.
    void TellResult(std::array<bool, 4> isWinner, int32_t winCount, int32_t lossCount) {
        TournamentGameResultResponse result;
        for (int i = 0; i < 4; ++i) {
            TournamentGameResultPlayer& row = result.Players.emplace_back();
            row.UserId = QString::number(7 + i);
            row.IsWinner = isWinner[i];
            row.TournamentInfo = RunOf(winCount, lossCount);
        }
        Tell(result);
    }

    FrameClock clock;
    OneServer server;
    GameService game;
    CurrentUser user;
    Prefs prefs{""};
    LoginEvents events;
    LoginResponse login;
    TournamentManager tournaments{events, game, user, prefs};
};

} // namespace

TEST(TournamentRoom, KnowsWhatARunIsWorth) {
    const FrameClock clock;
    struct Case {
        int32_t Stages, Wins, Losses, Retries;
        TournamentTrophyType Trophy;
        int32_t Fee;
        bool IsFinished;
    };
    using enum TournamentTrophyType;
    // With 7 stages, 7 wins are gold and finish the run, 6 are silver and 4 are nothing. At 1 win
    // and 3 losses the tries cost 2, then 4, then the run is over; with 2 wins it is over at once
    // for want of a price. Numbers out of range are borne: 99 wins of 12 are gold, and -5 wins pay
    // the price of 1 win.
    for (const Case& each :
         {Case{0, 10, 0, 0, Bronze, 0, false}, Case{7, 4, 0, 0, None, 0, false}, Case{7, 6, 0, 0, Silver, 0, false},
          Case{7, 7, 0, 0, Gold, 0, true}, Case{12, 1, 3, 0, None, 2, false}, Case{12, 1, 3, 1, None, 4, false},
          Case{12, 1, 3, 2, None, 0, true}, Case{12, 2, 3, 0, None, 0, true}, Case{12, 99, 0, 0, Gold, 0, true},
          Case{12, -5, 9, 0, None, 2, false}}) {
        SCOPED_TRACE(QString("%1 wins, %2 losses").arg(each.Wins).arg(each.Losses).toStdString());
        TournamentRoomDetail room(RoomOf(28, each.Stages));
        room.SetTournamentProgressDetail(RunOf(each.Wins, each.Losses, each.Retries));
        EXPECT_EQ(room.TrophyType(), each.Trophy);
        EXPECT_EQ(room.RetryFee(), each.Fee);
        EXPECT_EQ(room.Finished(), each.IsFinished);
        EXPECT_EQ(room.RetryAvailable(), each.Losses >= 3 && each.Fee > 0);
    }
    TournamentRoomDetail room(RoomOf(28));
    EXPECT_EQ(room.ActiveReward(), 500) << "nothing has begun";
    room.SetTournamentProgressDetail(RunOf(9, 3));
    EXPECT_EQ(room.ActiveReward(), 3'000) << "the last row that there is";
    // The refusal outlasts a join response that reports a run with a price, but a progress detail
    // set directly opens the offer again.
    room.OnPassRetry();
    room.SetTournamentProgressDetail(TournamentJoinRoomResponse{.TournamentDetail = RunOf(1, 3)});
    EXPECT_FALSE(room.RetryAvailable()) << "declined is declined";
    room.SetTournamentProgressDetail(RunOf(1, 3));
    EXPECT_TRUE(room.RetryAvailable());
}

TEST(TournamentRoom, GoesByTheClock) {
    FrameClock clock;
    TournamentRoom times = RoomOf(32);
    times.TimelyRoom = true;
    // Seconds until this event ends, until the next begins, and how long that one lasts. After 101
    // seconds the next is 299 away; after 410 it has been open for 10 and has 290 left; after 710
    // it is over, too.
    times.RoomTimeInfo = TournamentRoomTimeInfo{100, 400, 300};
    TournamentRoomDetail room(times);
    room.SetTournamentProgressDetail(RunOf(1, 0));
    EXPECT_EQ(room.RemainingTimeOfRun(), 100);
    clock.Advance(101s);
    EXPECT_FALSE(room.IsOpen());
    EXPECT_EQ(room.RemainingTimeOfRun(), -1) << "it is over with its own event";
    EXPECT_EQ(room.RemainingTimeToNextEvent(), 299);
    EXPECT_EQ(room.NextEventDuration(), 300) << "stands still until it begins";
    clock.Advance(309s);
    EXPECT_TRUE(room.IsOpen());
    EXPECT_EQ(room.NextEventDuration(), 290);
    // Setting the progress anew ties the run to the event that is open now, so the time is 290 and
    // no longer -1.
    room.SetTournamentProgressDetail(RunOf(1, 0));
    EXPECT_EQ(room.RemainingTimeOfRun(), 290);
    clock.Advance(300s);
    EXPECT_FALSE(room.IsOpen());
}

TEST_F(TournamentManagerTest, OpensToALevelOrToBoughtTickets) {
    using enum TournamentSelectionType;
    user.Level = 9;
    login.User.BoughtTickets = 1;
    Tell(login);
    EXPECT_TRUE(tournaments.IsLevelThresholdPassed(SoloNoInc));
    EXPECT_FALSE(tournaments.IsLevelThresholdPassed(SoloInc));
    EXPECT_TRUE(tournaments.IsOpen(SoloInc)) << "the player has bought a ticket";
    EXPECT_FALSE(tournaments.IsOpen(Team));
    // One ticket from the login and four more make the 5 that stand in for level 20.
    tournaments.OnTicketPurchaseSucceeded(4);
    EXPECT_TRUE(tournaments.IsOpen(Team));
    EXPECT_EQ(tournaments.GetTournamentJoinRestriction(TournamentJoinRoomFeeType::Ticket)->RoomId, 27);
    EXPECT_EQ(tournaments.GetTournamentJoinRestriction(TournamentJoinRoomFeeType::GoldKey)->RoomId, 36);
    EXPECT_EQ(tournaments.GetTournamentEnterRoomFeeAmount(TournamentJoinRoomFeeType::SilverKey, 28), 3);
    EXPECT_EQ(tournaments.GetTournamentEnterRoomFeeAmount(TournamentJoinRoomFeeType::GoldKey, 28), 0);
    events.loggedOut.Raise();
    // The login still carries a bought ticket and the level is still 9, so the kind can be closed
    // only because the old rows were forgotten at logout.
    login.TournamentJoinRestriction.clear();
    Tell(login);
    EXPECT_FALSE(tournaments.IsOpen(SoloNoInc)) << "that was for another player";
}

TEST_F(TournamentManagerTest, ARunClosesTheOtherKinds) {
    using enum TournamentSelectionType;
    EXPECT_TRUE(tournaments.CanJoin(Team) && tournaments.CanJoin(SoloInc));
    BeginRun(33);
    EXPECT_EQ(tournaments.RoomDetails().size(), 2) << "without the room that nobody knows";
    EXPECT_TRUE(tournaments.CanJoin(Team));
    EXPECT_FALSE(tournaments.CanJoin(SoloInc) || tournaments.CanJoin(SoloNoInc));
    TournamentExitResponse exit;
    exit.ErrorCode = 1;
    Tell(exit);
    EXPECT_TRUE(tournaments.ActiveRoomDetail()) << "the player is still there";
    // Leaving takes away the active detail but not the run itself, which keeps its place until the
    // reward is claimed.
    Tell(TournamentExitResponse());
    EXPECT_FALSE(tournaments.ActiveRoomDetail());
    EXPECT_TRUE(tournaments.HasActiveRoom());
    Tell(TournamentClaimResponse());
    EXPECT_FALSE(tournaments.HasActiveRoom());
}

TEST_F(TournamentManagerTest, CountsEachGameOnce) {
    BeginRun(28);
    const TournamentRoomPtr room = tournaments.ActiveRoomDetail();
    const LeaveTableResponse sentAway{{}, "PLAY_TIMEOUT", ServerGameType::Tournament};
    Tell(TournamentGameStartResponse());
    TellResult({true, false, false, false}, 2, 0);
    EXPECT_EQ(room->WinCount(), 2);
    EXPECT_EQ(user.Tournament->CurrentStep, 2) << "the card shows it, too";
    EXPECT_FALSE(room->ShowLastLoss);
    Tell(TournamentGameStartResponse());
    // Four winners mean a draw: the counts stay at 2 and 0, and no loss is shown.
    TellResult({true, true, true, true}, 2, 0);
    EXPECT_FALSE(room->ShowLastLoss) << "a draw";
    Tell(TournamentGameStartResponse());
    TellResult({false, true, false, false}, 2, 1);
    EXPECT_TRUE(room->ShowLastLoss);
    Tell(sentAway);
    EXPECT_EQ(room->LossCount(), 1) << "the result has told it already";
    Tell(TournamentGameStartResponse());
    // No result comes for this game, so the leave itself raises the losses from 1 to 2. It also
    // ends the game, which is why the same message sent again changes nothing.
    Tell(LeaveTableResponse{{}, "CLIENT_REQUEST", ServerGameType::Tournament});
    EXPECT_EQ(room->LossCount(), 2) << "who leaves has lost";
    Tell(LeaveTableResponse{{}, "CLIENT_REQUEST", ServerGameType::Tournament});
    EXPECT_EQ(room->LossCount(), 2) << "no game was running";
    // An accepted try takes one loss off, from 2 to 1.
    Tell(TournamentRetryResponse{{}, 1, 1});
    EXPECT_EQ(room->LossCount(), 1);
}

TEST_F(TournamentManagerTest, ANewStageHasItsOwnPricesForATry) {
    struct Case {
        std::array<bool, 4> IsWinner;
        int32_t Fee; // at the first stage: 2, then 4
    };
    // One try is already used, so the next costs 4 unless a new stage begins. The reported run is
    // the same in all three cases, so the flags decide: a draw and a defeat keep the count, while
    // a win together with one other player clears it and the price is 2 again.
    for (const auto& [isWinner, fee] : {Case{{true, true, true, true}, 4}, Case{{false, true, false, false}, 4},
                                        Case{{true, true, false, false}, 2}}) {
        BeginRun(28);
        const TournamentRoomPtr room = tournaments.ActiveRoomDetail();
        room->SetRetryCounts(1, 1);
        TellResult(isWinner, 1, 0);
        EXPECT_EQ(room->RetryFee(), fee);
    }
}

TEST_F(TournamentManagerTest, ARoomMayLimitTheTriesOfAWholeRun) {
    TournamentEnterResponse entered;
    entered.Rooms = {RoomOf(28)};
    // This limit counts over the whole run, beside the prices of a stage. With one try used at the
    // stage the next costs 4, as long as the total is 4; at a total of 5 no try is left, though
    // the stage still has a price.
    entered.Rooms.front().MaxRetryCount = 5;
    Tell(entered);
    TournamentJoinRoomResponse joined;
    joined.RoomId = 28;
    joined.TournamentDetail = RunOf(1, 3);
    Tell(joined);
    const TournamentRoomPtr room = tournaments.ActiveRoomDetail();
    ASSERT_TRUE(room);
    for (const auto& [total, fee] : {std::pair(4, 4), {5, 0}}) {
        Tell(TournamentRetryResponse{{}, 1, total});
        EXPECT_EQ(room->RetryFee(), fee) << total;
    }
}

TEST_F(TournamentManagerTest, TheWayBackStandsOpenForTenMinutes) {
    const QDateTime start = TimeUtil::CurrentDateTime();
    // The time is pinned because the limit is exact to the second: 599 seconds after the start the
    // way is open, at 600 it is closed.
    TimeUtil::Override(start);
    Tell(TournamentGameStartResponse());
    TimeUtil::Override(start.addSecs(599));
    EXPECT_TRUE(tournaments.LastTournamentGameAvailable());
    user.UserId = "8";
    EXPECT_FALSE(tournaments.LastTournamentGameAvailable()) << "another player's";
    user.UserId = "7";
    TimeUtil::Override(start.addSecs(600));
    EXPECT_FALSE(tournaments.LastTournamentGameAvailable());
    TimeUtil::Override({});
    Tell(TournamentGameStartResponse());
    // An exit closes the way back at once, without waiting for the ten minutes.
    Tell(TournamentExitResponse());
    EXPECT_FALSE(tournaments.LastTournamentGameAvailable());
    Tell(TournamentJoinTableResponse());
    EXPECT_TRUE(tournaments.LastTournamentGameAvailable()) << "also before the first tile";
}

TEST_F(TournamentManagerTest, WhoMayNotSitDownLearnsHowTheRunStands) {
    BeginRun(28);
    const TournamentRoomPtr room = tournaments.ActiveRoomDetail();
    TournamentJoinTableResponse refused;
    refused.WinCount = 4;
    refused.LossCount = 2;
    // Both refusals carry 4 wins and 2 losses, but these are taken over only with error 3. Error 1
    // has to come first: it must leave the 1 and 0 from BeginRun, which could not be seen once 4
    // and 2 are in place.
    for (const auto& [error, wins, losses] : {std::tuple(1, 1, 0), {3, 4, 2}}) { // the first one says nothing of it
        refused.ErrorCode = error;
        Tell(refused);
        EXPECT_EQ(std::pair(room->WinCount(), room->LossCount()), std::pair(wins, losses)) << error;
    }
}
