#include "game/table/GameResultData.h"

#include <gtest/gtest.h>

namespace {

// Each player is named by the score; the winners are named beside.
std::string Order(const std::vector<int32_t>& scores, const std::set<int32_t>& winners, bool isTeamGame) {
    GameResultResponse result;
    for (const int32_t score : scores)
        result.Players.push_back({.IsWinner = winners.contains(score), .Score = score});
    const GameResultData data(result, isTeamGame);
    std::string text;
    for (size_t i = 0; i < data.SortedPlayers().size(); ++i)
        text += std::to_string(data.SortedPlayers()[i].Score) + NameOf(data.GetPlayerGameResult(i))[0].toLatin1() + ' ';
    return isTeamGame ? text + std::to_string(data.GetScore(0)) + ':' + std::to_string(data.GetScore(1)) : text;
}

} // namespace

TEST(GameResultData, ShowsWinnersFirstAndPartnersSideBySide) {
    EXPECT_EQ(Order({30, 10, 40, 20}, {10}, false), "10W 20L 30L 40L ");
    EXPECT_EQ(Order({30, 10, 40, 20}, {40}, false), "40W 10L 20L 30L ") << "who has finished may have a penalty";
    EXPECT_EQ(Order({30, 10, 40, 20}, {10, 20}, true), "10W 20W 30L 40L 30:70");
    EXPECT_EQ(Order({30, 10, 20, 40}, {10, 20, 30, 40}, true), "30D 20D 10D 40D 50:50");
}
