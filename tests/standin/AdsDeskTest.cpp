#include "game/messages/MenuItemType.h"
#include "standin/Guest.h"

TEST(AdsDesk, CountsAGiftWhenItsGameBegins) {
    FrameClock clock;
    AccountStore accounts;
    GameServer server{accounts, {.StartTime = 100ms, .CompanionTime = 50ms, .Words = {{{"ads", "videos"}, ""}}}};
    Guest guest{accounts, server, "a"};
    const auto sitsDown = [&guest] {
        const auto joined = guest.Ask<JoinTableResponse>(WatchAndPlayRequest());
        return joined && joined->Success();
    };
    for (int i = 0; i < 3; ++i) {
        ASSERT_TRUE(sitsDown());
        guest.Send(LeaveTableRequest()); // before the others have come
    }
    for (int i = 0; i < 2; ++i) {
        const auto started = guest.Hear<GameStartResponse>();
        ASSERT_TRUE(sitsDown());
        for (int wait = 0; wait < 300 && !*started; ++wait)
            Frame();
        ASSERT_TRUE(*started);
        guest.Send(LeaveTableRequest());
    }
    EXPECT_FALSE(sitsDown());

    const auto login = guest.Hear<LoginResponse>();
    for (const int64_t chips : {50'000, 0}) {
        guest.account.Chips = chips;
        guest.Connect();
        Frame(100ms);
        ASSERT_TRUE(*login);
        const MenuItem& seen = chips > 0 ? (*login)->MenuItems.back() : (*login)->MenuItems.front();
        EXPECT_EQ(MenuItemTypeForId(seen.Id), MenuItemType::TrainingRoom) << "first for whoever can pay for no other";
    }
}
