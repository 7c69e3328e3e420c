#include "sdk/payments/PurchasableItem.h"
#include "sdk/core/json/Json.h"
#include "support/Frames.h"

#include <QFile>
#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace {

JsonObject Parsed(const QByteArray& json) { return Json::Deserialize(json).To<JsonObject>().value(); }

PurchasableItem Item(const std::optional<StoreProduct>& store = {}) {
    CatalogProduct product;
    product.ProductCode = product.ProductId = "chips_1";
    product.Name = "Chips";
    product.UsdAmount = 4.99;
    product.Tags = {"chip"};
    product.Metadata = {{"chip_amount", int64_t(50'000'000'000)}};
    return PurchasableItem(product, store);
}

TEST(PurchasableItemTest, HasTheStoresPriceOrTheCataloguesOwn) {
    EXPECT_EQ(Item().DisplayPrice, "$4.99");
    EXPECT_EQ(Item().Currency, "USD");
    const PurchasableItem priced = Item(StoreProduct{"chips_1", "Çip", "d", "₺219,90", "TRY", 219.9});
    EXPECT_EQ(priced.DisplayPrice, "₺219,90");
    EXPECT_EQ(priced.PriceAmount, 219.9);
    EXPECT_EQ(priced.Currency, "TRY");
    EXPECT_EQ(priced.Name + ' ' + priced.Description, "Çip d");
    EXPECT_EQ(priced.Tags, Item().Tags);
}

TEST(PurchasableItemTest, ItsFormIsKeptInFiles) {
    const PurchasableItem item = Item(StoreProduct{"chips_1", "n", "d", "1", "TRY", 1.5});
    const JsonObject json = item.ToDictionary();
    QStringList keys;
    for (const JsonMember& member : json.Members())
        keys += member.Name;
    EXPECT_EQ(keys.join(' '), "product_code product_id type game_sku_id name description display_price price_amount "
                              "currency subscription adjustments metadata tags catalog_info store_info");
    EXPECT_EQ(PurchasableItem::FromDictionary(Parsed(Json::Serialize(item.ToDictionary())))->Metadata, item.Metadata)
        << "with all digits of its amount";

    const auto old = PurchasableItem::FromDictionary(Parsed(R"({"id": "code", "product_id": "p",
        "billing_period": {"unit_of_time": "month", "duration": 3,
            "introductory_pricing": {"unit_of_time": "WEEK", "duration": 1, "type": "Free_Trial"}}})"));
    ASSERT_TRUE(old);
    EXPECT_EQ(old->ProductCode, "code");
    EXPECT_EQ(old->Metadata, std::nullopt);
    EXPECT_EQ(old->BillingPeriod, (BillingPeriod{UnitOfTime::Month, 3, {{UnitOfTime::Week, 1, 0}}}));
    EXPECT_EQ(PurchasableItem::FromDictionary(Parsed(Json::Serialize(old->ToDictionary()))), old);
    EXPECT_TRUE(PurchasableItem::FromDictionary(Parsed(R"({"id": "code", "product_id": "p",
        "billing_period": {"unit_of_time": "aeon"}})")))
        << "whoever has paid for it still gets it";
    EXPECT_FALSE(PurchasableItem::FromDictionary(Parsed(R"({"product_code": 7, "product_id": "p"})")));
    EXPECT_TRUE(TakeLog().join('\n').contains("not valid"));
}

TEST(PurchasableItemTest, AnUnreadableCacheIsNone) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("IAP/cachedCatalog.json");
    EXPECT_FALSE(CachedCatalog::Load(path));
    const QDateTime time = QDateTime::fromSecsSinceEpoch(1'700'000'000, Qt::UTC);
    ASSERT_TRUE((CachedCatalog{{Item(), Item()}, time}).Save(path));
    EXPECT_EQ(CachedCatalog::Load(path)->Items.size(), 2);
    EXPECT_EQ(CachedCatalog::Load(path)->CatalogTimestamp, time);
    for (const char* broken : {"", "{\"catalog\":[]}", "{\"timestamp\":1}"}) {
        QFile file(path);
        ASSERT_TRUE(file.open(QFile::WriteOnly | QFile::Truncate));
        file.write(broken);
        file.close();
        EXPECT_FALSE(CachedCatalog::Load(path)) << broken;
    }
    EXPECT_EQ(TakeLog().size(), 3);
}

TEST(PurchasableItemTest, TelemetryTellsProductsBackwards) {
    EXPECT_EQ(GetSanitizedProductId("shop.gold.pack_100"), "pack_100.gold.shop");
    EXPECT_EQ(GetSanitizedProductId(QString(46, 'a')).size(), 45);
}

} // namespace
