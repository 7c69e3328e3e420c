#include "screens/doors/JoinRequestPopup.h"
#include "screens/lobby/CreateTablePopup.h"
#include "screens/table/moderator/AdminTools.h"
#include "screens/table/rounds/Scoreboard.h"

#include <gtest/gtest.h>

TEST(ScoreboardView, SetsPartnersSideBySide) {
    ScoreboardView view;
    ScoreboardData data{{.IsTeamGame = true, .MaxRound = 4}};
    data.RoundScores = {{{10, 0}, {20, 101}, {30, 0}, {0, 0}}};
    view.SetScoreboardData(data);
    const auto& rows = view.ScoreRows().Rows();
    ASSERT_EQ(rows.size(), 4);
    EXPECT_EQ(rows[0].Scores, QStringList({"10", "30", "20", "-"}));
    EXPECT_EQ(rows[0].Penalties, QStringList({"-", "-", "101", "-"}));
    EXPECT_EQ(rows[1].Scores, QStringList({"", "", "", ""})) << "still to be played";
    EXPECT_EQ(view.Totals(), QStringList({"40", "121"}));

    data.Data.IsTeamGame = false;
    data.RoundScores.push_back({{-101, 0}, {5, 0}}); // some seats are missing
    view.SetScoreboardData(data);
    EXPECT_EQ(view.Totals(), QStringList({"-91", "126", "30", "0"}));
}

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
    EXPECT_TRUE(view.Model().VoiceChat && view.NeedsPackage()) << "talking has its price";
    view.Show(room, user, true);
    EXPECT_TRUE(view.Model().VoiceChat && !view.NeedsPackage());

    room.RoomSpec = RoomSpecification{.VoiceChat = 1};
    view.Show(room, user, true);
    EXPECT_EQ(optionCount(), 3);
    EXPECT_FALSE(view.Model().VoiceChat || view.NeedsPackage());
}

TEST(JoinRequestView, SeatsThePlayerWhereThereIsRoom) {
    User user;
    user.UserId = "-7";
    user.Name = "Mert";
    JoinVoiceBasicRequestModel model;
    JoinRequestView view;

    model.TableStatus.Users = {{}, {}, {"-5", "Selin", true}, {}};
    view.Initialize(-1, model, user);
    EXPECT_EQ(view.Seat(), 3);
    EXPECT_EQ(view.TableCards().Rows().front().Names, QStringList({"Selin", "", "", "Mert"}));

    view.Initialize(1, model, user);
    EXPECT_EQ(view.TableCards().Rows().front().Names, QStringList({"", "Mert", "Selin", ""}));

    for (SeatPlayerInfo& seat : model.TableStatus.Users)
        seat.UserId = "-6";
    view.Initialize(-1, model, user);
    EXPECT_EQ(view.Seat(), -1);
}

TEST(AdminView, ShowsTheHandAsItLies) {
    constexpr int32_t indicator = 5; // so that the red seven is the okey
    std::vector<int32_t> hand{0, -1, indicator + 1, Tile::EmptyTileId, Tile::FirstFakeJokerId};
    hand.resize(40, -1);
    AdminView view;
    view.SetTiles(hand, ModeRules::Of(GameType::Basic), indicator, 21);
    const QStringList tiles = view.property("tiles").toStringList();
    EXPECT_EQ(tiles.size(), 32);
    EXPECT_EQ(tiles.first(5), QStringList({"red-1", "", "okey-red-7", "back", "fake"}));

    view.SetTiles({indicator + 14}, ModeRules::Of(GameType::Risky), indicator, 0);
    EXPECT_EQ(view.property("tiles").toStringList(), QStringList({"times-blue-7"})) << "in place of the one before";
}
