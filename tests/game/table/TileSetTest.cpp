#include "game/messages/BoardRows.h"
#include "game/table/TileGrid.h"
#include "game/table/Tiles.h"

#include <gtest/gtest.h>

#include <ranges>

TEST(Tile, IsNamedByNumberOnly) {
    EXPECT_EQ(Tile::Make(71, 0)->ToString(), "[Id: 71] Blue 7");
    EXPECT_EQ(Tile::Make(104, 0)->ToString(), "[Id: 104] None 1 [FAKE_JOKER]");
    EXPECT_EQ(Tile::Make({TileColor::Blue, 7}, true)->Id, 71);
    for (const int32_t id : {-1, 106, 1000})
        EXPECT_THROW(Tile::Make(id, 0), std::invalid_argument);
    for (const int32_t indicator : {12, 64}) { // red 13: the okey is red 1, of both decks
        EXPECT_TRUE(Tile::Make(0, indicator)->IsJoker && Tile::Make(52, indicator)->IsJoker);
        EXPECT_FALSE(Tile::Make(13, indicator)->IsJoker || Tile::Make(104, indicator)->IsJoker);
    }
    std::string multipliers; // blue 5: every 6
    for (int32_t id = 0; id < Tile::TileCount; ++id) {
        if (Tile::Make(id, 17)->IsMultiplier(17))
            multipliers += std::to_string(id) + ' ';
    }
    EXPECT_EQ(multipliers, "5 18 31 44 57 70 83 96 104 105 ");
}

TEST(BoardRows, LeaveTwoOutForTheServer) {
    for (const auto& [client, server] : {std::pair(37, 37), {38, 39}, {49, 50}, {50, 52}, {64, 66}}) {
        EXPECT_EQ(BoardRows::ToServer(client), server);
        EXPECT_EQ(BoardRows::FromServer(server), client);
    }
}

TEST(TileSet, KnowsWhatTilesAreWorth) {
    struct Case {
        const char* tiles;
        TileSetKind kind;
        int32_t score;
    };
    using enum TileSetKind;
    const std::vector<Case> cases{
        {"r5 r5", Pair, 1},
        {"* *", Unsorted, 0},
        {"* b9", Pair, 1},
        {"f *", Pair, 1},
        {"* f", Pair, 1},
        {"f f", Pair, 1},
        {"f r7", Unsorted, 0},
        {"r9 b9 *", Group, 27},
        {"* * k4", Group, 12},
        {"r9 r9 b9", Unsorted, 0},
        {"r8 b9 k10", Unsorted, 0},
        {"r7 b7 k7 f", Group, 28}, // a fake joker is a yellow 7
        {"r7 b7 f f", Unsorted, 0},
        {"r5 b5 k5 y5 *", Unsorted, 0},
        {"* r5 r6", Run, 15},
        {"* r1 r2", Unsorted, 0},
        {"r12 r13 *", Unsorted, 0},
        {"r12 r13 r1", Unsorted, 0},
        {"b8 b7 b6", Run, 21},
        {"y5 y6 f y8", Run, 26},
        {"r1 r2 r3 r4 r5 r6 r7 r8 r9 r10 r11 r12 r13", Run, 91},
        {"r3", Unsorted, 0},
    };
    for (const Case& each : cases) {
        const auto set = MakeSet(each.tiles);
        EXPECT_EQ(set->Kind(), each.kind) << each.tiles;
        EXPECT_EQ(set->TotalScore(), each.score) << each.tiles;
    }
    EXPECT_EQ(MakeSet("* f r3")->PenaltyScore(), 101 + 7 + 3);
}

TEST(TileSet, OffersThePlacesWhereATileFits) {
    struct Case {
        const char* set;
        const char* tile;
        std::vector<int32_t> places;
    };
    const std::vector<Case> cases{
        {"r5 r6 r7", "r4", {-1}}, {"r5 r6 r7", "r8", {3}},      {"r5 r6 r7", "*", {-1, 3}}, {"r5 r6 r7", "b8", {}},
        {"r1 r2 r3", "*", {3}},   {"r11 r12 r13", "r10", {-1}}, {"r11 r12 r13", "r1", {}},  {"r5 * r7", "r6", {1}},
        {"r3 b3 k3", "y3", {3}},  {"r10 b10 k10", "y10", {-1}}, {"r3 b3 * k3", "y3", {2}},  {"r3 b3 * k3", "r3", {}},
        {"r3 b3 * k3", "*", {}},  {"r5 *", "r5", {1}},          {"r5 *", "b5", {}},         {"y5 y6 *", "f", {2}},
        {"r7 b7 k7", "f", {3}},   {"r7 b7 f", "f", {}},         {"f *", "*", {}},
    };
    for (const Case& each : cases)
        EXPECT_EQ(MakeSet(each.set)->GetJoinIndices(*Tiles(each.tile)[0]), each.places)
            << each.set << " + " << each.tile;
}

TEST(TileSet, GrowsAndShrinksByJoins) {
    const auto run = MakeSet("r5 * r7");
    const auto six = Tiles("r6")[0];
    const TilePtr okey = run->JoinTileAt(six, 1);
    EXPECT_EQ(run->JoinTileAt(okey, -1), nullptr);
    EXPECT_EQ(Write(run->GetTiles()), "* r5 r6 r7");
    EXPECT_EQ(run->TotalScore(), 4 + 5 + 6 + 7);
    EXPECT_EQ(run->RecallJoin(nullptr, 0), okey);
    EXPECT_EQ(run->RecallJoin(okey, 1), six);
    EXPECT_EQ(run->TotalScore(), 18);
    EXPECT_EQ(Write(run->GetTiles()), "r5 * r7");
}

TEST(TileSet, LiesOnTheBoardInShortPieces) {
    const auto split = [](const char* tiles) {
        const auto set = MakeSet(tiles);
        const auto rest = set->Split();
        std::string text = Write(set->GetTiles()) + '=' + std::to_string(set->TotalScore());
        for (const auto& piece : rest)
            text += " | " + Write(piece->GetTiles()) + '=' + std::to_string(piece->TotalScore());
        return text;
    };
    EXPECT_EQ(split("r1 r2 r3 r4 r5"), "r1 r2 r3 r4 r5=15");
    EXPECT_EQ(split("r1 r2 r3 r4 r5 r6 r7 r8 r9 r10 r11 r12 r13"),
              "r1 r2 r3=6 | r4 r5 r6=15 | r7 r8 r9=24 | r10 r11 r12 r13=46");
    EXPECT_EQ(split("* * r3 r4 r5 r6"), "* * r3=9 | r4 r5 r6=15") << "the first three are a group now";
}

TEST(TileGrid, CutsWhatLiesInTheRowBeforeWhatWasCutFromThere) {
    TileGrid grid(ModeRules::Of(GameType::Basic));
    const TileSetPtr first = MakeSet("r1 r2 r3 r4 r5 r6 r7 r8 r9");
    const TileSetPtr next = MakeSet("b4 b5 b6 b7 b8 b9");
    ASSERT_TRUE(grid.TryToInsertSet(first));
    const TileSetPtr piece = grid.TryToSplit({3, 0});
    ASSERT_TRUE(piece);
    grid.RecallTileSet(first);
    ASSERT_TRUE(grid.TryToInsertSet(next, 0));
    ASSERT_TRUE(grid.TryToSplit({6, 0}));
    EXPECT_EQ(Write(next->GetTiles()), "b4 b5 b6");
    ASSERT_TRUE(grid.TryToSplit({6, 1}));
    EXPECT_EQ(Write(piece->GetTiles()), "r4 r5 r6");
}

// Two okeys beside a tile may be a run or a group. However they got there, who comes back to the table reads the same.
TEST(TileGrid, IsToldAnewByTilesAndColumns) {
    const ModeRules& rules = ModeRules::Of(GameType::Basic);
    for (const char* run : {"* r2 * r4 r5 r6", "r3 * * r6 r7 r8", "r4 r5 r6 r7 * *", "* * r9 r10 r11 r12",
                            "r8 * * r11 r12 r13", "r2 r3 r4 * * r7", "* * r3 r4 r5 r6"}) {
        TileGrid grid(rules);
        const TileSetPtr set = MakeSet(run);
        ASSERT_TRUE(grid.TryToInsertSet(set));
        ASSERT_TRUE(grid.TryToSplit({grid.FindSet(set)->Index.ColumnIndex + 3, 0}));
        TileGrid resumed(rules);
        for (const TileSetPtr& piece : grid.GetSets()) {
            const Index2D cell = grid.FindSet(piece)->Index;
            std::vector<int32_t> tiles;
            std::ranges::transform(piece->GetTiles(), std::back_inserter(tiles), &Tile::Id);
            const auto copy = std::make_shared<TileSet>(piece->GetTiles(), testIndicator, 101);
            ASSERT_TRUE(resumed.TryToInsertSet(copy, Line{cell.RowIndex, cell.ColumnIndex, tiles}));
            EXPECT_EQ(copy->Kind(), piece->Kind()) << run;
            EXPECT_EQ(copy->Number(), piece->Number()) << run;
        }
        EXPECT_EQ(resumed.ToString(), grid.ToString());
    }
}
