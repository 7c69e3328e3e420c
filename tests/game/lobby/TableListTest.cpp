/*
 * Checks how a TableList fills an empty room with made-up tables and drops them once Update brings
 * a real one.
 */
#include "game/lobby/TableList.h"

#include <gtest/gtest.h>

namespace {

Room SomeRoom() {
    Room room;
    room.MinCost = 100;
    room.MaxCost = 500;
    room.MaxRound = 11;
    room.IsDynamicRound = true;
    return room;
}

std::vector<int64_t> BetsOf(const TableList& list) {
    std::vector<int64_t> bets;
    for (const TableStatus& table : list.Tables())
        bets.push_back(table.Bet);
    return bets;
}

} // namespace

TEST(TableList, ShowsFreeTablesInAnEmptyRoom) {
    TableList list(SomeRoom());
    list.Filter.Team.Value = FilterChoice::Yes;
    list.Update({});
    EXPECT_TRUE(list.AreFake());
    // The bets climb from MinCost in steps of 100 and stop short of MaxCost, so 500 is not
    // offered.
    EXPECT_EQ(BetsOf(list), (std::vector<int64_t>{100, 200, 300, 400}));
    std::vector<int32_t> rounds;
    for (const TableStatus& table : list.Tables()) {
        EXPECT_TRUE(table.Team);
        EXPECT_EQ(table.PlayersCount(), 0);
        EXPECT_TRUE(table.MaxRound >= 1 && table.MaxRound <= 11);
        rounds.push_back(table.MaxRound);
    }
    for (int i = 0; i < 20; ++i) { // they don't change under the finger
        list.Update({});
        for (size_t table = 0; table < rounds.size(); ++table)
            ASSERT_EQ(list.Tables()[table].MaxRound, rounds[table]);
    }

    TableStatus real;
    real.TableId = 7;
    // Four seats, two of them without a user: "-5" and the empty id count, the two {} do not,
    // which makes 2.
    real.Users = {{"-5"}, {}, {""}, {}};
    EXPECT_EQ(real.PlayersCount(), 2) << "a player without an id sits there, too";
    list.Update({real});
    EXPECT_FALSE(list.AreFake());
    EXPECT_EQ(list.Tables().size(), 1);

    list.Filter.VoiceChat.Value = FilterChoice::Yes;
    // Setting the filter changes nothing by itself; the answer turns true with the next Update.
    EXPECT_FALSE(list.HasNoVoiceTable());
    list.Update({});
    EXPECT_TRUE(list.HasNoVoiceTable()) << "the player does not want a free table without voice";
}
