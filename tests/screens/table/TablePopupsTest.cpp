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
    EXPECT_EQ(rows[1].Scores, QStringList({"", "", "", ""})) << "a round that is still to come";
    EXPECT_EQ(view.Totals(), QStringList({"40", "121"}));

    data.Data.IsTeamGame = false;
    data.RoundScores.push_back({{-101, 0}, {5, 0}}); // some seats are missing
    view.SetScoreboardData(data);
    EXPECT_EQ(view.Totals(), QStringList({"-91", "126", "30", "0"}));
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
    EXPECT_EQ(view.property("tiles").toStringList(), QStringList({"times-blue-7"}))
        << "the new list replaces the old one";
}
