#include "game/messages/ExpressMessages.h"
#include "standin/Guest.h"

TEST(ExpressTrain, PutsEverybodyOutWhenItIsClosed) {
    FrameClock clock;
    AccountStore accounts;
    StandinSettings settings;
    settings.Words[{"event", "express"}] = "closed";
    GameServer server(accounts, settings);
    Guest ali{accounts, server, "ali"};
    EXPECT_EQ(ali.account.Level, 7);
    EXPECT_TRUE(ali.Ask<ExpressEventJoinRoomResponse>(ExpressEventJoinRoomRequest())->Success());
    const int64_t chips = ali.account.Chips;
    const auto out = ali.Hear<ExpressEventLeaveRoomResponse>();
    for (const auto end = clock.Now() + 58s; clock.Now() < end;) // between two journeys he stakes what he may
        Frame(100ms);
    ali.Send(ExpressEventPlaceBetRequest{1'000});
    for (const auto end = clock.Now() + 3s; clock.Now() < end;)
        Frame(100ms);
    ASSERT_TRUE(*out);
    EXPECT_TRUE((*out)->ForceExit);
    EXPECT_EQ(ali.account.Chips, chips) << "what was on board is his again";
    EXPECT_EQ(ali.Ask<ExpressEventJoinRoomResponse>(ExpressEventJoinRoomRequest())->ErrorCode, 2);
}
