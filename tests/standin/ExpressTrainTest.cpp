#include "game/messages/ExpressMessages.h"
#include "standin/Guest.h"

TEST(ExpressTrain, PutsEverybodyOutWhenItIsClosed) {
    FrameClock clock;
    AccountStore accounts;
    StandinSettings settings;
    settings.Words[{"event", "express"}] = "closed";
    settings.Seed = 3; // stakes are open when it closes
    GameServer server(accounts, settings);
    Guest ali{accounts, server, "ali"};
    Guest ece{accounts, server, "ece"};
    EXPECT_EQ(ali.account.Level, 7);
    EXPECT_TRUE(ali.Ask<ExpressEventJoinRoomResponse>(ExpressEventJoinRoomRequest())->Success());
    const int64_t chips = ali.account.Chips;
    const auto out = ali.Hear<ExpressEventLeaveRoomResponse>();
    for (const auto end = clock.Now() + 58s; clock.Now() < end;) // between two journeys Ali stakes what is allowed
        Frame(100ms);
    for (Guest* guest : {&ali, &ece}) {
        guest->Send(ExpressEventPlaceBetRequest{1'000});
        guest->Ask<PingResponse>(PingRequest()); // by then the stake is taken
        EXPECT_EQ(guest->account.Chips, chips - 1'000);
    }
    ece.game.Disconnect();
    for (const auto end = clock.Now() + 3s; clock.Now() < end;)
        Frame(100ms);
    ASSERT_TRUE(*out);
    EXPECT_TRUE((*out)->ForceExit);
    EXPECT_EQ(ali.account.Chips, chips) << "what was on board has come back";
    EXPECT_EQ(ece.account.Chips, chips) << "also to whom the connection is lost";
    EXPECT_EQ(ali.Ask<ExpressEventJoinRoomResponse>(ExpressEventJoinRoomRequest())->ErrorCode, 2);
}

TEST(ExpressTrain, PassengersStakeOneAfterAnother) {
    FrameClock clock;
    AccountStore accounts;
    StandinSettings settings;
    settings.Seed = 5;
    GameServer server(accounts, settings);
    Guest ali{accounts, server, "ali"};
    std::vector<std::chrono::milliseconds> stakes;
    std::set<QString> strangers;
    std::set<QString> there;
    ali.game.On<ExpressEventPlaceBetResponse>(ali.lifetime, [&](const ExpressEventPlaceBetResponse& placed) {
        stakes.push_back(clock.Now());
        if (!there.contains(placed.UserBet.UserId))
            strangers.insert(placed.UserBet.UserId);
    });
    ali.game.On<ExpressEventParticipantJoinedResponse>(
        ali.lifetime, [&](const ExpressEventParticipantJoinedResponse& joined) { there.insert(joined.User.UserId); });
    const auto room = ali.Ask<ExpressEventJoinRoomResponse>(ExpressEventJoinRoomRequest());
    EXPECT_TRUE(stakes.empty()) << "first the answer";
    EXPECT_FALSE(room->GameHistoryBets.empty());
    for (const auto& spectator : room->SpectatorUsers)
        there.insert(spectator.UserId);
    for (const auto end = clock.Now() + 60s; clock.Now() < end;)
        Frame(100ms);
    ASSERT_GT(stakes.size(), 6);
    EXPECT_TRUE(std::ranges::adjacent_find(stakes) == stakes.end());
    EXPECT_TRUE(strangers.empty());
}
