#include "game/table/RackList.h"
#include "game/table/Tiles.h"

#include <gtest/gtest.h>

#include <bit>
#include <random>

namespace {

std::vector<TilePtr> Deal(std::mt19937& random, size_t count, int32_t indicator, int32_t highestNumber = 13) {
    std::vector<TilePtr> deck;
    for (int32_t id = 0; id < Tile::TileCount; ++id) {
        const TilePtr tile = Tile::Make(id, indicator);
        if (id != indicator && (tile->IsFakeJoker() || tile->IsJoker || tile->Index <= highestNumber))
            deck.push_back(tile);
    }
    std::ranges::shuffle(deck, random);
    deck.resize(count);
    return deck;
}

// What counts first stands first.
using Value = std::array<int32_t, 4>;

Value ValueOf(const SortedHand& hand, int32_t indicator, bool isDiscarding) {
    int32_t score = 0;
    for (const auto& tiles : hand.Sets) {
        const TileSet set(tiles, indicator, 101);
        EXPECT_TRUE(set.IsRunOrGroup()) << Write(tiles);
        score += set.TotalScore();
    }
    const auto left = static_cast<int32_t>(hand.Rest.size());
    return {isDiscarding && left == 1, score, -left, -TileSet(hand.Rest, indicator, 101).PenaltyScore()};
}

// Tries all ways to share the tiles out.
Value FindBestValue(const std::vector<TilePtr>& tiles, int32_t indicator, bool isDiscarding) {
    const uint32_t all = (1U << tiles.size()) - 1;
    std::vector<int32_t> scores(all + 1); // of a set with these tiles
    for (uint32_t chosen = 1; chosen <= all; ++chosen) {
        std::vector<TilePtr> plain;
        std::vector<TilePtr> okeys;
        for (size_t i = 0; i < tiles.size(); ++i) {
            if (chosen >> i & 1)
                (tiles[i]->IsJoker ? okeys : plain).push_back(tiles[i]);
        }
        if (std::popcount(chosen) < 3 || plain.empty())
            continue;
        std::ranges::sort(plain, {}, [&](const TilePtr& tile) { return tile->FaceIn(indicator).Number; });
        const size_t count = plain.size() + okeys.size();
        for (uint32_t places = 0; places < 1U << count; ++places) { // where the okeys stand
            if (std::popcount(places) != std::ssize(okeys))
                continue;
            std::vector<TilePtr> set;
            for (size_t i = 0, nextPlain = 0, nextOkey = 0; i < count; ++i)
                set.push_back(places >> i & 1 ? okeys[nextOkey++] : plain[nextPlain++]);
            scores[chosen] = std::max(scores[chosen], TileSet(set, indicator, 101).TotalScore());
        }
    }
    std::vector<int32_t> best(all + 1, -1); // with all of these tiles in sets
    best[0] = 0;
    Value found{-1};
    for (uint32_t used = 0; used <= all; ++used) {
        const uint32_t first = used & -used;
        for (uint32_t rest = used ^ first, set = rest; used && set; set = (set - 1) & rest) {
            if (scores[set | first] && best[rest ^ set] >= 0)
                best[used] = std::max(best[used], best[rest ^ set] + scores[set | first]);
        }
        std::vector<TilePtr> left;
        for (size_t i = 0; i < tiles.size(); ++i) {
            if (!(used >> i & 1))
                left.push_back(tiles[i]);
        }
        if (best[used] < 0 || (isDiscarding && left.empty()))
            continue;
        const auto count = static_cast<int32_t>(left.size());
        found = std::max(found, Value{isDiscarding && count == 1, best[used], -count,
                                      -TileSet(left, indicator, 101).PenaltyScore()});
    }
    return found;
}

} // namespace

TEST(TileSorter, FindsTheBestHand) {
    const auto expectBest = [](const std::vector<TilePtr>& tiles, int32_t indicator) {
        for (const bool isDiscarding : {false, true}) {
            const auto sorted = TileSorter::SortSeries(tiles, indicator, isDiscarding);
            ASSERT_EQ(ValueOf(sorted, indicator, isDiscarding), FindBestValue(tiles, indicator, isDiscarding))
                << Write(tiles) << " with " << indicator << (isDiscarding ? " to discard" : "");
        }
    };
    expectBest(Tiles("r9 r9 r10 r10 r11 r11 r12 r12 r13 r13 * *"), testIndicator); // three runs side by side
    std::mt19937 random(1);
    for (int i = 0; i < 150; ++i) {
        const auto indicator = static_cast<int32_t>(random() % 104);
        expectBest(Deal(random, 6 + random() % 4, indicator, 3 + static_cast<int32_t>(random() % 5)), indicator);
    }
}

TEST(TileSorter, FindsAllPairsAndNeverJoinsTwoOkeys) {
    const auto write = [](const char* tiles) {
        const auto hand = TileSorter::SortPairs(Tiles(tiles), testIndicator);
        std::string text;
        for (const auto& set : hand.Sets)
            text += Write(set) + ", ";
        return text + "rest " + Write(hand.Rest);
    };
    EXPECT_EQ(write("b4 r9 k2 b4 y11 * k2 f"), "b4 b4, k2 k2, y11 *, rest f r9");
    EXPECT_EQ(write("* * r1 r1"), "r1 r1, rest * *");
    EXPECT_EQ(write("f b3 f *"), "f f, b3 *, rest ");
}

TEST(RackList, LaysASortedHandOutAndLosesNothing) {
    std::mt19937 random(2);
    for (int i = 0; i < 300; ++i) {
        const auto tiles = Deal(random, 22, testIndicator);
        RackList rack;
        for (const TilePtr& tile : tiles)
            rack.Add(tile);
        for (const auto& hand :
             {TileSorter::SortSeries(tiles, testIndicator, true), TileSorter::SortPairs(tiles, testIndicator)}) {
            ASSERT_TRUE(rack.Arrange(hand));
            ASSERT_TRUE(std::ranges::is_permutation(rack.GetTiles(), tiles));
            for (const auto& set : hand.Sets) { // each stands alone, unless the rack is too full for it
                const auto sets = rack.GetSets(testIndicator, 101);
                const bool isFound =
                    std::ranges::any_of(sets, [&](const TileSetPtr& found) { return found->GetTiles() == set; });
                ASSERT_TRUE(isFound || hand.Sets.size() > 10) << Write(set);
            }
        }
    }
    RackList rack;
    rack.Add(Tiles("r1")[0]);
    EXPECT_FALSE(rack.Arrange({{}, Tiles("r1")})) << "another tile of the same face";
}

TEST(RackList, MakesRoomForATile) {
    struct Case {
        std::vector<int32_t> taken; // cells
        int32_t from, to;
        std::vector<int32_t> after; // where they lie then, the moved tile last
        bool wasFree;
    };
    const std::vector<Case> cases{
        {{5}, 0, 6, {5, 6}, true},
        {{5}, 0, 5, {6, 5}, false},                    // as far to both sides: to the right
        {{4, 5, 6, 7}, 31, 5, {3, 4, 6, 7, 5}, false}, // nearer to the left
        {{15, 16, 17}, 31, 15, {14, 16, 17, 15}, false},
        {{14, 15}, 14, 15, {14, 15}, false}, // into the cell from which it came
    };
    const auto cell = [](int32_t number) { return Index2D{number % 16, number / 16}; };
    for (const Case& each : cases) {
        RackList rack;
        std::vector<TilePtr> tiles;
        for (const int32_t number : each.taken) {
            tiles.push_back(Tile::MakeEmpty());
            rack.Put(tiles.back(), cell(number));
        }
        if (!rack.At(cell(each.from))) {
            tiles.push_back(Tile::MakeEmpty());
            rack.Put(tiles.back(), cell(each.from));
        } else {
            std::rotate(tiles.begin(), tiles.begin() + 1, tiles.end());
        }
        EXPECT_EQ(rack.TryToInsertWithShiftingAt(cell(each.to), tiles.back()), each.wasFree);
        std::vector<int32_t> after;
        for (const TilePtr& tile : tiles)
            after.push_back(rack.Find(tile)->RowIndex * 16 + rack.Find(tile)->ColumnIndex);
        EXPECT_EQ(after, each.after) << "to " << each.to;
    }
}

TEST(RackList, MovesASetAsOneBlock) {
    RackList rack;
    const auto tiles = Tiles("r5 r6 r7");
    for (const TilePtr& tile : tiles)
        rack.Add(tile);
    const TileSet set(tiles, testIndicator, 101);
    EXPECT_FALSE(rack.TryToMoveTileSet(set, {15, 0}, tiles[1])) << "across the end of the row";
    EXPECT_TRUE(rack.TryToMoveTileSet(set, {2, 0}, tiles[1])) << "partly onto itself";
    EXPECT_EQ(rack.Find(tiles[0]), (Index2D{1, 0}));
    EXPECT_TRUE(rack.TryToMoveTileSet(set, {15, 1}, tiles[0])) << "as far as it goes";
    EXPECT_EQ(rack.Find(tiles[0]), (Index2D{13, 1}));
    rack.Put(Tiles("k1")[0], {4, 0});
    EXPECT_FALSE(rack.TryToMoveTileSet(set, {4, 0}, tiles[0])) << "onto another tile";
}
