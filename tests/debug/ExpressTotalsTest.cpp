#include "debug/console/ExpressStatistics.h"

#include <gtest/gtest.h>

#include <set>

TEST(ExpressTotals, SumUpAndOrderThePassengers) {
    ExpressTotals totals;
    EXPECT_EQ(totals.SystemWinRatio(), 0);
    totals.Players["1"] = {.UserId = "1", .BetAmount = 1'000, .EarnedChips = 900};
    EXPECT_EQ(totals.SystemWinRatio(), 10);

    for (const auto& [count, shown] : {std::pair{60, 60U}, {120, 100U}}) {
        totals.Players.clear();
        for (int i = 0; i < count; ++i)
            totals.Players[QString::number(i)] = {.UserId = QString::number(i), .BetAmount = 10, .EarnedChips = i};
        const auto players = totals.BestAndWorst();
        std::set<QString> ids;
        for (const ExpressPlayerModel& each : players)
            ids.insert(each.UserId);
        EXPECT_EQ(players.size(), shown);
        EXPECT_EQ(ids.size(), shown);
        EXPECT_EQ(players.front().EarnedChips, count - 1);
        EXPECT_EQ(players.back().EarnedChips, 0);
    }
}
