#include "standin/game/ComputerPlayer.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

size_t CountTiles(const Round& round) {
    std::set<TilePtr> tiles;
    for (int32_t seat = 0; seat < round.Settings().PlayerCount; ++seat) {
        tiles.insert(round.At(seat).Hand.begin(), round.At(seat).Hand.end());
        tiles.insert(round.At(seat).Discards.begin(), round.At(seat).Discards.end());
    }
    for (const TileSetPtr& set : round.Grid().GetSets())
        tiles.insert(set->GetTiles().begin(), set->GetTiles().end());
    return tiles.size() + round.PoolCount();
}

// The moves of somebody who cheats: a number in them is another one.
std::vector<Envelope> Forge(std::vector<Envelope> moves, std::mt19937& random) {
    Envelope& move = moves[random() % moves.size()];
    move.Record[static_cast<qsizetype>(random() % move.Record.size())] ^= static_cast<char>(1 << random() % 7);
    return moves;
}

} // namespace

// What the rules of the hand let pass, the judge accepts, in all modes; and whatever else it is told, no tile is lost,
// doubled or invented.
TEST(Round, ComputerPlayersPlayToTheEnd) {
    const FrameClock clock;
    std::mt19937 random(1);
    int finished = 0;
    for (int game = 0; game < 60; ++game) {
        const GameType mode =
            std::array{GameType::Basic, GameType::Risky, GameType::Vorid51, GameType::Tournament}[game % 4];
        const int32_t players = mode == GameType::Vorid51 && game % 8 > 3 ? 2 : 4;
        Round round({mode, players, game % 2, game % 3 == 0}, random);
        const size_t tiles = CountTiles(round);
        for (int turn = 0; !round.IsOver(); ++turn) {
            ASSERT_LT(turn, 100);
            if (turn > 0)
                ASSERT_TRUE(round.Draw(ComputerPlayer(round).WantsFromLeft() ? DrawFrom::LeftPile : DrawFrom::Pool));
            const auto moves = ComputerPlayer(round).PlayTurn();
            ASSERT_FALSE(moves.empty()) << "took a tile that it could not use";
            bool isOver = false;
            for (int i = 0; i < 5 && !isOver; ++i) {
                isOver = round.EndTurn(Forge(moves, random));
                ASSERT_EQ(CountTiles(round), tiles) << "game " << game << ", turn " << turn;
            }
            ASSERT_TRUE(isOver || round.EndTurn(moves)) << "game " << game << ", turn " << turn;
            ASSERT_EQ(CountTiles(round), tiles);
        }
        finished += round.Finisher() >= 0;
    }
    EXPECT_GT(finished, 10);
}
