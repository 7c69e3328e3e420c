#include "screens/leagues/LeagueRows.h"

#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

// "1 2 | 3": players by rank, and the lines between them.
QString Ranking(int32_t players, std::vector<LeaguePrizeByRank> prizes) {
    LeagueDetailResponse answer;
    answer.all_league_rules = {{1, {{4, "", 50, {0, 0, std::move(prizes)}, {{1}}}}}};
    answer.current_league_details = {.league_group_id = 4, .league_number = 1};
    for (int32_t rank = 1; rank <= players; ++rank)
        answer.current_league_details.list.push_back({.uid = -rank, .rank = rank});
    QStringList rows;
    for (const LeagueRankingRow& row :
         LeagueRows::Ranking({1, ELeagueEvent::CHAMPIONSHIPS_101, std::move(answer)}, "-2"))
        rows += row.Line.isEmpty() ? QString::number(row.Rank) + (row.HasExtraReward ? "+" : "") : "|";
    return rows.join(' ');
}

} // namespace

TEST(LeagueRows, ALineStandsBelowEachRangeOfPrizes) {
    EXPECT_EQ(Ranking(5, {{"1", 50}, {"2-3", 30}, {"4-5", 15}}), "1+ | 2+ 3+ | 4+ 5+ |");
    EXPECT_EQ(Ranking(5, {{"1", 50}, {"2-3", 30}}), "1+ | 2+ 3+ | 4 5");
    EXPECT_EQ(Ranking(3, {{"1", 50}, {"2-50", 30}}), "1+ | 2+ 3+") << "the range ends below the last player";
    EXPECT_EQ(Ranking(2, {{"first", 50}, {"2", 30}}), "1+ 2+ |") << "a range that is no number has no line";
    EXPECT_EQ(Ranking(2, {}), "1 2");
    EXPECT_EQ(Ranking(0, {{"1", 50}}), "");
}
