#include "standin/game/ComputerPlayer.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

// Three of them play each other in all modes: what the hand's rules let pass, the judge accepts, and no tile is lost.
TEST(Round, ComputerPlayersPlayToTheEnd) {
    const FrameClock clock;
    std::mt19937 random(1);
    std::map<std::string, int> ends;
    for (int game = 0; game < 60; ++game) {
        const GameType mode =
            std::array{GameType::Basic, GameType::Risky, GameType::Vorid51, GameType::Tournament}[game % 4];
        const RoundSettings settings{mode, mode == GameType::Vorid51 && game % 8 > 3 ? 2 : 4, game % 2, game % 3 == 0};
        Round round(settings, random);
        for (int turn = 0; !round.IsOver(); ++turn) {
            ASSERT_LT(turn, 100);
            const bool isStart = turn == 0;
            if (!isStart) {
                const bool fromLeft = ComputerPlayer(round).WantsFromLeft();
                ASSERT_TRUE(round.Draw(fromLeft ? DrawFrom::LeftPile : DrawFrom::Pool));
            }
            auto moves = ComputerPlayer(round).PlayTurn();
            if (moves.empty() && round.IsFromLeft()) { // it could not use the tile after all
                ADD_FAILURE() << "took a tile in vain";
                ASSERT_TRUE(round.Draw(DrawFrom::GiveBack) && round.Draw(DrawFrom::Pool));
                moves = ComputerPlayer(round).PlayTurn();
            }
            ASSERT_FALSE(moves.empty());
            const int32_t player = round.Turn();
            ASSERT_TRUE(round.EndTurn(moves)) << "game " << game << ", turn " << turn;
            size_t tiles = static_cast<size_t>(round.PoolCount());
            for (int32_t seat = 0; seat < settings.PlayerCount; ++seat)
                tiles += round.At(seat).Hand.size() + round.At(seat).Discards.size();
            for (const TileSetPtr& set : round.Grid().GetSets())
                tiles += set->GetTiles().size();
            ASSERT_EQ(tiles, 20U + 21 * settings.PlayerCount + 1) << "after " << player;
        }
        const auto scores = round.Scores();
        int opened = 0;
        for (int32_t seat = 0; seat < settings.PlayerCount; ++seat)
            opened += round.At(seat).Opened != OpenType::None;
        ++ends[round.Finisher() < 0 ? "pool empty" : "finished"];
        ends["opened"] += opened;
        for (const Penalty& penalty : round.TakePenalties())
            ++ends[NameOf(penalty.Reason).toStdString()];
    }
    for (const auto& [what, count] : ends)
        std::cout << what << ' ' << count << '\n';
    EXPECT_GT(ends["finished"], 5);
}
