#include "sdk/payments/StoreCatalog.h"
#include "sdk/payments/ScriptedService.h"
#include "sdk/payments/ScriptedStore.h"
#include "support/Frames.h"
#include "support/TrackRecorder.h"

#include <gtest/gtest.h>

namespace {

// Remembers when it was asked for its prices.
struct PunctualStore : ScriptedStore {
    Task<Products> FetchStoreProducts(QStringList ids) override {
        askedAt.push_back((FrameClock::Instance().Now() - start) / 1s);
        if (askedAt.back() == upAt)
            co_return Products::Success({});
        co_return co_await ScriptedStore::FetchStoreProducts(std::move(ids));
    }

    std::chrono::milliseconds start{};
    std::vector<int64_t> askedAt;
    std::optional<int64_t> upAt; // for a moment, whatever it says otherwise
};

class StoreCatalogTest : public testing::Test {
protected:
    ~StoreCatalogTest() override {
        catalog.reset();
        TakeLog();
    }

    void Begin() {
        catalog.emplace(
            settings, store, reports, [this] { return service.Sell({{.ProductId = "gold"}}); }, started.GetTask());
    }
    // In which seconds from now on the store is asked.
    std::vector<int64_t> AskedWithin(std::chrono::seconds time) {
        store.askedAt.clear();
        store.start = clock.Now();
        catalog->FetchProducts();
        for (const auto end = clock.Now() + time; clock.Now() < end;)
            Frame(500ms);
        return store.askedAt;
    }

    FrameClock clock;
    InAppPurchaseSettings settings;
    PunctualStore store;
    ScriptedService service;
    TrackRecorder telemetry;
    const PurchaseReports reports{telemetry};
    TaskSource<bool> started;
    std::optional<StoreCatalog> catalog;
    const StoreBase::Products unreachable = StoreBase::Products::Failure(FetchStoreProductsError::CouldNotReachStore);
};

using Seconds = std::vector<int64_t>;

TEST_F(StoreCatalogTest, AsksAgainLaterAndLater) {
    started.Set(true);
    Begin();
    EXPECT_EQ(AskedWithin(601s), Seconds({0, 300, 600})) << "prices change";
    store.products = unreachable;
    EXPECT_EQ(AskedWithin(80s), Seconds({0, 5, 15, 35, 36, 41, 51, 71, 73, 78}));

    settings.StoreCatalog.MaxRetries = 0;
    Begin();
    EXPECT_EQ(AskedWithin(1200s), Seconds({0, 1, 3, 7, 15, 31, 63, 127, 255, 511, 811, 1111}));
    EXPECT_EQ(AskedWithin(4s), Seconds({0, 1, 3})) << "a player looks at the store";
    store.upAt = 7;
    EXPECT_EQ(AskedWithin(311s), Seconds({0, 1, 3, 7, 307, 308, 310}));
}

TEST_F(StoreCatalogTest, WaitsForAStoreThatStarts) {
    Begin();
    const auto fetched = catalog->FetchProducts();
    Play(settings.StoreInitTimeout - 1s);
    EXPECT_FALSE(fetched.HasEnded());
    Play(1s);
    EXPECT_EQ(ResultOf(fetched), PurchasableItemsStatus::CatalogAndStoreProductsNotFetched);
    EXPECT_TRUE(store.askedAt.empty());
    started.Set(true);
    Play(2s);
    EXPECT_EQ(store.askedAt.size(), 1) << "tried again by itself";
}

} // namespace
