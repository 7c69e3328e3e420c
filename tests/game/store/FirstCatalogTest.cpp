#include "sdk/payments/FirstCatalog.h"
#include "game/store/IapCatalog.h"
#include "game/store/PackagedProducts.h"
#include "support/Frames.h"
#include "support/TrackRecorder.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

TEST(FirstCatalogTest, TheNewerOfTwoListsCountsAndKeepsTheStoresPrices) {
    const QTemporaryDir folder;
    TrackRecorder telemetry;
    const PurchaseReports reports{telemetry};
    InAppPurchaseSettings settings{.Folder = folder.path()};
    const auto chosen = [&] { return telemetry.Of("count.iap_initial_catalog").back().GetString("class"); };

    const CachedCatalog packaged = FirstCatalog(settings, reports);
    EXPECT_EQ(chosen(), "default_only");
    const FetchProductsResponse products = PackagedProducts();
    IapCatalog catalog;
    catalog.Update(products.AllPackages());
    const std::vector<CatalogProduct> sold = ResultOf(catalog.FetchProducts()).Value().Products;
    ASSERT_EQ(packaged.Items.size(), sold.size()) << "the two lists in the package are the same";
    for (size_t i = 0; i < sold.size(); ++i)
        EXPECT_EQ(packaged.Items[i], PurchasableItem(sold[i], std::nullopt)) << sold[i].ProductId.toStdString();

    CachedCatalog cached{{PurchasableItem(sold.front(), StoreProduct{"chips_1", "n", "d", "₺1", "TRY", 1})},
                         packaged.CatalogTimestamp};
    ASSERT_TRUE(cached.Save(settings.CachedCatalogFilePath()));
    EXPECT_EQ(FirstCatalog(settings, reports).Items.size(), 1);
    EXPECT_EQ(chosen(), "cached_selected") << "of two equally old ones it is that of the last run";
    cached.CatalogTimestamp = packaged.CatalogTimestamp.addSecs(-1);
    ASSERT_TRUE(cached.Save(settings.CachedCatalogFilePath()));
    const CachedCatalog updated = FirstCatalog(settings, reports);
    EXPECT_EQ(chosen(), "default_selected");
    EXPECT_EQ(updated.Items.size(), sold.size());
    EXPECT_EQ(updated.Items.front().DisplayPrice, "₺1");

    settings.Folder.clear();
    settings.Store = Store::Amazon; // nothing is packaged for it
    EXPECT_TRUE(FirstCatalog(settings, reports).Items.empty());
    EXPECT_EQ(chosen(), "no_catalog");
}

TEST(IapCatalogTest, SaysWhetherThereIsNothingOrNothingThatCanBeSold) {
    IapCatalog catalog;
    EXPECT_EQ(ResultOf(catalog.FetchProducts()).Error(), FetchCatalogProductsError::EmptyResponse);
    catalog.Put({.name = "DEFAULT", .products = {ProductItem()}});
    EXPECT_EQ(ResultOf(catalog.FetchProducts()).Error(), FetchCatalogProductsError::NoProducts);
}
