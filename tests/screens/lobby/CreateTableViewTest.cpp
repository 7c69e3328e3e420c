#include "screens/lobby/CreateTablePopup.h"

#include <gtest/gtest.h>

TEST(CreateTableView, OffersAStakeThatThePlayerHas) {
    Room room;
    room.MinCost = room.MinChips = 100;
    room.MaxCost = 5'000;
    room.MaxRound = 3;
    EXPECT_EQ(CreateTableView::SuggestedBet(room, 1'000), 250);
    EXPECT_EQ(CreateTableView::SuggestedBet(room, 100'000), 5'000);
    EXPECT_EQ(CreateTableView::SuggestedBet(room, 200), 100);

    CreateTableView view;
    User user;
    for (const auto& [chips, most, canCreate] :
         {std::tuple(int64_t(100'000), 5'000.0, true), {700, 700.0, true}, {100, 100.0, true}, {99, 100.0, false}}) {
        user.Chips = chips;
        view.Show(room, user);
        EXPECT_EQ(view.property("maxBet").toDouble(), most);
        EXPECT_EQ(view.property("canCreate").toBool(), canCreate);
        EXPECT_EQ(view.Model().Bet, 100);
        EXPECT_EQ(view.Model().MaxRound, 1);
    }
}

TEST(CreateTableView, OffersVoiceWhereTheRoomLeavesItToThePlayer) {
    Room room;
    room.MaxRound = 5;
    User user;
    CreateTableView view;
    const auto optionCount = [&] { return view.property("options").toList().size(); };
    view.Show(room, user);
    EXPECT_EQ(optionCount(), 4);
    EXPECT_FALSE(view.Model().VoiceChat || view.NeedsPackage());
    view.choose(3, 0);
    EXPECT_TRUE(view.Model().VoiceChat && view.NeedsPackage()) << "voice chat needs the Social Pack";
    view.Show(room, user, true);
    EXPECT_TRUE(view.Model().VoiceChat && !view.NeedsPackage());
    view.OnPackageExpired();
    EXPECT_TRUE(view.NeedsPackage());

    room.RoomSpec = RoomSpecification{.VoiceChat = 1};
    view.Show(room, user, true);
    EXPECT_EQ(optionCount(), 3);
    EXPECT_FALSE(view.Model().VoiceChat || view.NeedsPackage());
}
