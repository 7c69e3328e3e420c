#include "sdk/core/util/AsyncCache.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

struct Prices : AsyncCacheBase<int, int> {
    using AsyncCacheBase::AsyncCacheBase;
    Values source;
    int fetches = 0;

    Task<std::optional<int>> Fetch(int key) override {
        ++fetches;
        co_return source.contains(key) ? std::optional(source.at(key)) : std::nullopt;
    }
    Task<Values> FetchAll(std::set<int> keys) override {
        ++fetches;
        Values found = source;
        std::erase_if(found, [&](const auto& entry) { return !keys.contains(entry.first); });
        co_return found;
    }
    bool IsNewer(const int& held, const int& candidate) const override { return candidate > held; }

    Task<void> Ask(std::set<int> keys, Values* answer) { *answer = co_await GetAll(keys); }
};

} // namespace

TEST(AsyncCache, KeepsWhatWasUsedLast) {
    Prices prices(2);
    prices.Update(1, 10);
    prices.Update(2, 20);
    EXPECT_FALSE(prices.Update(1, 5)) << "older, but used";
    prices.Update(3, 30);
    EXPECT_FALSE(prices.GetDirect(2));
    EXPECT_EQ(prices.GetDirect(1), 10);
}

TEST(AsyncCache, FetchesWhatIsMissing) {
    Prices prices(2);
    prices.source = {{1, 5}, {2, 20}, {3, 30}};
    prices.Update(1, 10);
    Prices::Values answer;
    prices.Ask({1, 2, 4}, &answer);
    EXPECT_EQ(answer, (Prices::Values{{1, 10}, {2, 20}}));
    prices.Ask({1, 2}, &answer);
    EXPECT_EQ(prices.fetches, 1);
}

TEST(AsyncCache, AsksItsSourceOnceForWhatItKeeps) {
    Prices prices(2);
    prices.source = {{3, 30}};
    EXPECT_EQ(ResultOf(prices.Get(3)), 30);
    EXPECT_EQ(ResultOf(prices.Get(3)), 30);
    EXPECT_EQ(prices.fetches, 1);
    prices.Evict(3);
    EXPECT_EQ(ResultOf(prices.Get(3)), 30);
    EXPECT_FALSE(ResultOf(prices.Get(4)));
    EXPECT_EQ(prices.fetches, 3);
}

TEST(AsyncCache, NeverTakesAnOlderValueForANewerOne) {
    Prices prices(2);
    prices.Update(9, 90);
    prices.Update(8, 70);
    EXPECT_TRUE(prices.Update(8, 80));
    EXPECT_EQ(prices.GetDirect(8), 80);
    EXPECT_EQ(prices.UpdateAll({{1, 10}, {2, 20}, {9, 1}}), (std::set{1, 2}));
    EXPECT_NE(prices.GetDirect(9), 1);
}
