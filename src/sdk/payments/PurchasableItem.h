#pragma once

#include "sdk/core/NamedEnum.h"
#include "sdk/core/json/JsonValue.h"

#include <QDateTime>

NAMED_ENUM(UnitOfTime, Day, Week, Month, Year)

// How often a subscription is paid, and what it costs at first. Kept as the catalogue wrote it once it has been looked
// at: only subscriptions have one.
struct BillingPeriod {
    struct IntroductoryPricing {
        ::UnitOfTime UnitOfTime = ::UnitOfTime::Day;
        int32_t Duration = 0;
        double Price = 0;

        bool operator==(const IntroductoryPricing&) const = default;
    };

    ::UnitOfTime UnitOfTime = ::UnitOfTime::Day;
    int32_t Duration = 0;
    std::optional<IntroductoryPricing> IntroPricing;

    // Nothing for an unknown unit: its product may be paid already, so it must stay readable.
    static std::optional<BillingPeriod> FromDictionary(const JsonObject& json);
    JsonObject AsDictionary() const;

    bool operator==(const BillingPeriod&) const = default;
};

// How the members of a store's product are called. Its amount may be in parts of the currency's unit.
struct StoreProductKeySchema {
    const char* ProductIdKey = "productId";
    const char* NameKey = "name";
    const char* DescriptionKey = "description";
    const char* DisplayPriceKey = "displayPrice";
    const char* CurrencyKey = "currency";
    const char* PriceAmountKey = "priceAmount";
    double PartsOfAmount = 1;
};

// What the platform's store says of a product. A text that it did not say is null.
struct StoreProduct {
    QString ProductId;
    QString Name;
    QString Description;
    QString DisplayPrice;
    QString Currency = "XXX"; // of three letters; these are for none
    double PriceAmount = 0;

    bool IsValid() const { return GetErrorReasonString().isEmpty(); }
    QString GetErrorReasonString() const;

    static StoreProduct FromDictionary(const JsonObject& json, const StoreProductKeySchema& keys = {});
    JsonObject ToDictionary() const;

    bool operator==(const StoreProduct&) const = default;
};

// What the game's own catalogue says of a product.
struct CatalogProduct {
    QString ProductCode;
    QString Name;
    double UsdAmount = 0;
    int32_t GameSkuId = 0;
    QString ProductId;
    QString Type;
    QString Category;
    QString ImageUrl;
    int32_t Priority = 0;
    std::optional<std::vector<QString>> Tags;
    std::optional<JsonObject> Metadata;
    std::optional<JsonObject> Adjustments; // whole numbers
    bool Subscription = false;
    std::optional<::BillingPeriod> BillingPeriod;

    bool IsValid() const { return !ProductCode.isNull() && !ProductId.isNull(); }

    static CatalogProduct FromDictionary(const JsonObject& json);
    JsonObject AsDictionary() const;

    bool operator==(const CatalogProduct&) const = default;
};

// What can be bought, as store and catalogue describe it, at the store's price. Its object form is kept in files.
struct PurchasableItem {
    QString ProductCode;
    int32_t GameSkuId = 0;
    QString Name;
    QString Description;
    QString DisplayPrice;
    double PriceAmount = 0;
    QString Currency;
    QString ProductId;
    QString Type;
    std::optional<std::vector<QString>> Tags;
    std::optional<JsonObject> Metadata;
    JsonObject Adjustments;
    bool Subscription = false;
    std::optional<::BillingPeriod> BillingPeriod;
    std::optional<StoreProduct> StoreInfo;
    std::optional<CatalogProduct> CatalogInfo;

    PurchasableItem() = default;
    PurchasableItem(const CatalogProduct& product, const std::optional<StoreProduct>& store);

    static std::optional<PurchasableItem> FromDictionary(const JsonObject& json); // nothing without code or id
    JsonObject ToDictionary() const;

    bool operator==(const PurchasableItem& other) const; // the same for a buyer, wherever the details are known from
};

// The items of the last time, so that there are prices before the store has answered.
struct CachedCatalog {
    std::vector<PurchasableItem> Items;
    QDateTime CatalogTimestamp;

    static std::optional<CachedCatalog> Load(const QString& path); // the log says why there is none
    bool Save(const QString& path) const;
};

// As telemetry tells a product: "pack_100.gold.shop" for "shop.gold.pack_100".
QString GetSanitizedProductId(const QString& productId);
