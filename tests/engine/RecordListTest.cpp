#include "engine/kit/RecordList.h"

#include <gtest/gtest.h>

#include <random>

namespace {

struct Runner {
    int32_t Id = 0;
    QString Name;

    int32_t Key() const { return Id; }
    FIELDS(Id, Name)
};

std::vector<Runner> InOrder(const std::vector<int32_t>& ids) {
    std::vector<Runner> rows;
    for (const int32_t id : ids)
        rows.push_back({id, QString::number(id)});
    return rows;
}

} // namespace

TEST(RecordList, RowsTakeTheirDelegatesAlong) {
    RecordList<Runner> list;
    list.Set(InOrder({1, 2, 3, 4, 5}));
    const QPersistentModelIndex second(list.index(1));
    int moves = 0;
    QObject::connect(&list, &QAbstractItemModel::rowsMoved, &list, [&] { ++moves; });
    list.Set(InOrder({1, 3, 4, 5, 2})); // to the end
    EXPECT_EQ(second.row(), 4);
    list.Set(InOrder({2, 1, 3, 4, 5}));
    EXPECT_EQ(second.row(), 0);
    EXPECT_EQ(moves, 2);
    list.Set(InOrder({7, 2, 4, 5})); // some are gone, one is new
    EXPECT_EQ(second.row(), 1);
    list.Set(InOrder({7, 4, 5}));
    EXPECT_FALSE(second.isValid());
}

TEST(RecordList, ShowsAnyNewOrder) {
    std::mt19937 random(5);
    RecordList<Runner> list;
    for (int turn = 0; turn < 200; ++turn) {
        std::vector<int32_t> ids;
        for (int32_t id = 0; id < 60; ++id) {
            if (random() % 4 != 0)
                ids.push_back(id);
        }
        if (turn % 3 == 0)
            std::ranges::shuffle(ids, random);
        list.Set(InOrder(ids));
        ASSERT_EQ(list.rowCount(), std::ssize(ids));
        for (size_t row = 0; row < ids.size(); ++row)
            ASSERT_EQ(list.Rows()[row].Id, ids[row]);
    }
}
