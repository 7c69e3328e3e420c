/*
 * Joins what the store and the game's catalogue say of a product into one item for sale, and keeps
 * such items as JSON. StoreProduct and CatalogProduct are read from their own objects; the
 * PurchasableItem constructor starts from the catalogue and lets the store overrule it.
 * ToDictionary nests both sources in the item, CachedCatalog::Save writes the list with its time,
 * and Load takes the same way back. Reading is lenient: a text that is missing or of another type
 * becomes null, and an item is refused only without code or product id. Files outlive a run, so
 * readers and writers must agree on the key names.
 */
#include "sdk/payments/PurchasableItem.h"

#include "sdk/core/json/Json.h"
#include "sdk/core/logging/Log.h"
#include "sdk/core/storage/AtomicFile.h"
#include "sdk/core/threading/TimeUtil.h"

#include <QFile>
#include <QLocale>

namespace {

constexpr qsizetype longestSanitizedId = 45;

// The validity checks ask for null and not for empty, so a text that nobody gave must be written
// differently from an empty one.
JsonValue TextOrNull(const QString& text) { return text.isNull() ? JsonValue() : JsonValue(text); }

// Numbers are not turned into text: {"name": 5} gives null, just as a missing name does.
QString Text(const JsonObject& json, const char* key) {
    const JsonValue* value = json.Find(key);
    return value && value->As<QString>() ? *value->As<QString>() : QString();
}

// "product_code", or "id" in its place. A number is no code.
QString CodeOf(const JsonObject& json) {
    // The choice depends on whether a code is there, not on whether it is usable. {"product_code":
    // null, "id": "gem"} gives "gem", but {"product_code": 7, "id": "gem"} gives null, because the
    // number rules out the "id".
    const JsonValue* code = json.Find("product_code");
    return Text(json, code && !code->IsNull() ? "product_code" : "id");
}

// A missing amount is 0 without a word; one that is there but is no number is also 0, and is
// logged.
double Amount(const JsonObject& json, const char* key) {
    const auto amount = json.Get<double>(key);
    if (!amount && json.Contains(key))
        Log<StoreProduct>::Error("Could not convert {0} to decimal", json.GetString(key));
    return amount.value_or(0);
}

// Keeps "not given" apart from "given but empty", which the plain getters do not. A value of the
// wrong type counts as not given.
template <class T> std::optional<T> IfThere(const JsonObject& json, const char* key) {
    const JsonValue* value = json.Find(key);
    return value ? value->To<T>() : std::nullopt;
}

// Members that do not convert are dropped one by one and do not spoil the rest: {"gems": 5,
// "note": "x"} becomes {"gems": 5}.
JsonObject WholeNumbers(const JsonObject& json) {
    JsonObject numbers;
    for (const auto& [name, value] : json.Members()) {
        if (const auto number = value.To<int64_t>())
            numbers[name] = *number;
    }
    return numbers;
}

JsonList ListOf(const std::vector<QString>& texts) { return {texts.begin(), texts.end()}; }

// Case is ignored, so "MONTH" and "month" both find Month. An unknown name is logged here, so
// callers need not do it again.
std::optional<UnitOfTime> UnitOf(const JsonObject& json) {
    const QString name = json.GetString("unit_of_time");
    for (const EnumName& each : EnumNames(UnitOfTime())) {
        if (name.compare(NameOf(static_cast<UnitOfTime>(each.value)), Qt::CaseInsensitive) == 0)
            return static_cast<UnitOfTime>(each.value);
    }
    Log<BillingPeriod>::Warn("There is no such unit of time: {0}", name);
    return std::nullopt;
}

} // namespace

std::optional<BillingPeriod> BillingPeriod::FromDictionary(const JsonObject& json) {
    // An empty object is the normal case of a product without a subscription. It must not reach
    // UnitOf, which would log a warning for each such product.
    const auto unit = json.IsEmpty() ? std::nullopt : UnitOf(json);
    if (!unit)
        return std::nullopt;
    BillingPeriod period{*unit, json.GetInt("duration"), {}};
    const JsonObject& pricing = json.GetObject("introductory_pricing");
    // An unknown unit in here costs only the introductory price; the period itself stays.
    if (const auto introduction = pricing.IsEmpty() ? std::nullopt : UnitOf(pricing))
        period.IntroPricing = {*introduction, pricing.GetInt("duration"), pricing.GetDouble("price")};
    return period;
}

// The units go out under the names that UnitOf compares with, so the result can be read back.
// "type" is written for others: FromDictionary does not look at it.
JsonObject BillingPeriod::AsDictionary() const {
    JsonObject json{{"unit_of_time", NameOf(UnitOfTime)}, {"duration", Duration}};
    if (IntroPricing)
        json["introductory_pricing"] = JsonObject{{"unit_of_time", NameOf(IntroPricing->UnitOfTime)},
                                                  {"duration", IntroPricing->Duration},
                                                  {"type", "Free_Trial"}, // the only one
                                                  {"price", IntroPricing->Price}};
    return json;
}

// IsValid asks whether this text is empty, so whatever is added here also makes the product
// invalid. Empty texts pass, since only null counts, and neither currency nor amount is examined.
QString StoreProduct::GetErrorReasonString() const {
    QString reason;
    if (ProductId.isNull())
        reason += "ProductId is invalid. ";
    if (Name.isNull())
        reason += "Name is invalid. ";
    if (Description.isNull())
        reason += "Description is invalid. ";
    if (DisplayPrice.isNull())
        reason += "DisplayPrice is invalid.";
    return reason;
}

StoreProduct StoreProduct::FromDictionary(const JsonObject& json, const StoreProductKeySchema& keys) {
    StoreProduct product{Text(json, keys.ProductIdKey), Text(json, keys.NameKey), Text(json, keys.DescriptionKey),
                         Text(json, keys.DisplayPriceKey)};
    // Without a currency, or with an empty one, the "XXX" of the declaration stays.
    if (const QString currency = Text(json, keys.CurrencyKey); !currency.isEmpty())
        product.Currency = currency;
    // With PartsOfAmount = 1000000 an amount of 4990000 becomes 4.99. PartsOfAmount must not be 0.
    product.PriceAmount = Amount(json, keys.PriceAmountKey) / keys.PartsOfAmount;
    return product;
}

// Whatever schema the product was read with, it is written under the default keys and with the
// amount already divided. It must therefore be read back with the default schema, or the amount
// would be divided twice.
JsonObject StoreProduct::ToDictionary() const {
    return {{"productId", TextOrNull(ProductId)},     {"name", TextOrNull(Name)},
            {"description", TextOrNull(Description)}, {"displayPrice", TextOrNull(DisplayPrice)},
            {"currency", TextOrNull(Currency)},       {"priceAmount", PriceAmount}};
}

// Nothing is refused here, also when code or product id is missing; whoever needs both has to ask
// IsValid.
CatalogProduct CatalogProduct::FromDictionary(const JsonObject& json) {
    CatalogProduct product;
    product.ProductCode = CodeOf(json);
    product.Name = Text(json, "name");
    product.UsdAmount = json.GetDouble("usd_amount");
    product.GameSkuId = json.GetInt("game_sku_id");
    product.ProductId = Text(json, "product_id");
    product.Type = Text(json, "type");
    product.Category = Text(json, "category");
    product.ImageUrl = Text(json, "icon_url");
    product.Priority = json.GetInt("priority");
    product.Tags = IfThere<std::vector<QString>>(json, "tags");
    // Metadata and adjustments are set even if the catalogue has none: they are then empty
    // objects. PurchasableItem::FromDictionary leaves missing metadata unset instead.
    product.Metadata = json.GetObject("metadata");
    product.Adjustments = WholeNumbers(json.GetObject("adjustments"));
    product.Subscription = json.GetBool("subscription");
    // The leading colons are needed, because inside this struct the plain name means the member.
    product.BillingPeriod = ::BillingPeriod::FromDictionary(json.GetObject("billing_period"));
    return product;
}

JsonObject CatalogProduct::AsDictionary() const {
    JsonObject json{{"name", TextOrNull(Name)},
                    {"usd_amount", UsdAmount},
                    {"game_sku_id", GameSkuId},
                    {"product_id", TextOrNull(ProductId)},
                    {"type", TextOrNull(Type)},
                    {"category", TextOrNull(Category)},
                    {"icon_url", TextOrNull(ImageUrl)},
                    {"priority", Priority},
                    {"product_code", TextOrNull(ProductCode)},
                    {"subscription", Subscription}};
    // These parts are left out when unset, while the texts above are written as null.
    if (Tags)
        json["tags"] = ListOf(*Tags);
    if (Metadata)
        json["metadata"] = *Metadata;
    if (Adjustments)
        json["adjustments"] = *Adjustments;
    if (BillingPeriod)
        json["billing_period"] = BillingPeriod->AsDictionary();
    return json;
}

// The catalogue's values come first, so that an item is complete enough to be shown without the
// store. Its price is in dollars and is formatted for the United States whatever the device's
// language: 4.99 becomes "$4.99". Description stays null, as the catalogue has none.
PurchasableItem::PurchasableItem(const CatalogProduct& product, const std::optional<StoreProduct>& store)
    : ProductCode(product.ProductCode),
      GameSkuId(product.GameSkuId),
      Name(product.Name),
      DisplayPrice(QLocale(QLocale::English, QLocale::UnitedStates).toCurrencyString(product.UsdAmount, "$")),
      PriceAmount(product.UsdAmount),
      Currency("USD"),
      ProductId(product.ProductId),
      Type(product.Type),
      Tags(product.Tags),
      Metadata(product.Metadata.value_or(JsonObject())),
      Adjustments(product.Adjustments.value_or(JsonObject())),
      Subscription(product.Subscription),
      BillingPeriod(product.BillingPeriod),
      StoreInfo(store),
      CatalogInfo(product) {
    if (!store)
        return;
    // The store's values are taken as they are, null ones too, so the product should have passed
    // IsValid. A null ProductId would give an item that FromDictionary refuses later. Code, type,
    // tags, metadata, adjustments and billing period remain the catalogue's.
    Name = store->Name;
    Description = store->Description;
    DisplayPrice = store->DisplayPrice;
    PriceAmount = store->PriceAmount;
    Currency = store->Currency;
    ProductId = store->ProductId;
}

std::optional<PurchasableItem> PurchasableItem::FromDictionary(const JsonObject& json) {
    PurchasableItem item;
    item.ProductCode = CodeOf(json);
    item.GameSkuId = json.GetInt("game_sku_id");
    item.Name = Text(json, "name");
    item.Description = Text(json, "description");
    item.DisplayPrice = Text(json, "display_price");
    item.PriceAmount = Amount(json, "price_amount");
    item.Currency = Text(json, "currency");
    item.ProductId = Text(json, "product_id");
    item.Type = Text(json, "type");
    item.Tags = IfThere<std::vector<QString>>(json, "tags");
    item.Metadata = IfThere<JsonObject>(json, "metadata");
    item.Adjustments = WholeNumbers(json.GetObject("adjustments"));
    item.Subscription = json.GetBool("subscription");
    item.BillingPeriod = ::BillingPeriod::FromDictionary(json.GetObject("billing_period"));
    // Both sources are optional, and an item without them is still valid. The store's part is read
    // with the default keys, which is how StoreProduct::ToDictionary wrote it.
    if (json.Contains("catalog_info"))
        item.CatalogInfo = CatalogProduct::FromDictionary(json.GetObject("catalog_info"));
    if (json.Contains("store_info"))
        item.StoreInfo = StoreProduct::FromDictionary(json.GetObject("store_info"));
    // Checked at the end, so that the warning can name both values. Empty texts pass, only null
    // ones do not.
    if (!item.ProductCode.isNull() && !item.ProductId.isNull())
        return item;
    Log<PurchasableItem>::Warn("PurchasableItem is not valid. ProductCode={0}, ProductId={1}", item.ProductCode,
                               item.ProductId);
    return std::nullopt;
}

JsonObject PurchasableItem::ToDictionary() const {
    JsonObject json{{"product_code", TextOrNull(ProductCode)},
                    {"product_id", TextOrNull(ProductId)},
                    {"type", TextOrNull(Type)},
                    {"game_sku_id", GameSkuId},
                    {"name", TextOrNull(Name)},
                    {"description", TextOrNull(Description)},
                    {"display_price", TextOrNull(DisplayPrice)},
                    {"price_amount", PriceAmount},
                    {"currency", TextOrNull(Currency)},
                    {"subscription", Subscription},
                    {"adjustments", Adjustments},
                    {"metadata", Metadata ? JsonValue(*Metadata) : JsonValue()},
                    {"tags", Tags ? JsonValue(ListOf(*Tags)) : JsonValue()}};
    if (BillingPeriod)
        json["billing_period"] = BillingPeriod->AsDictionary();
    if (CatalogInfo)
        json["catalog_info"] = CatalogInfo->AsDictionary();
    if (StoreInfo)
        json["store_info"] = StoreInfo->ToDictionary();
    return json;
}

// Description, StoreInfo and CatalogInfo do not count: an item built without the store equals one
// built with it if the fields listed here agree. A new field is ignored until it is added to the
// list. The tuples hold references, so nothing is copied.
bool PurchasableItem::operator==(const PurchasableItem& other) const {
    const auto shown = [](const PurchasableItem& item) {
        return std::tie(item.ProductCode, item.GameSkuId, item.Name, item.DisplayPrice, item.PriceAmount, item.Currency,
                        item.ProductId, item.Type, item.Subscription, item.Tags, item.Metadata, item.Adjustments,
                        item.BillingPeriod);
    };
    return shown(*this) == shown(other);
}

std::optional<CachedCatalog> CachedCatalog::Load(const QString& path) {
    QFile file(path);
    if (path.isEmpty() || !file.open(QFile::ReadOnly)) {
        Log<CachedCatalog>::Info("No cache found for the catalog.");
        return std::nullopt;
    }
    try {
        const JsonValue parsed = Json::Deserialize(file.readAll());
        // Something other than an object becomes an empty one, so that the missing timestamp below
        // throws and all broken files end in the same handler.
        const auto document = parsed.To<JsonObject>().value_or(JsonObject());
        CachedCatalog catalog{{}, TimeUtil::TimestampToDateTime(document.GetOrThrow<int64_t>("timestamp"))};
        for (const JsonValue& each : document.GetOrThrow<JsonList>("catalog")) {
            // A bad entry is skipped alone: of three entries with one lacking its product id, two
            // are loaded. A missing timestamp or list, in contrast, gives up the whole cache.
            const auto* object = each.As<JsonObject>();
            if (const auto item = object ? PurchasableItem::FromDictionary(*object) : std::nullopt)
                catalog.Items.push_back(*item);
        }
        return catalog;
    } catch (const std::runtime_error&) {
        Log<CachedCatalog>::Warn("Exception while loading the catalog.", std::current_exception());
        return std::nullopt;
    }
}

bool CachedCatalog::Save(const QString& path) const {
    // Without a path there is nothing to keep, and that is no failure. Load reports no cache for
    // the same path.
    if (path.isEmpty())
        return true;
    JsonList items;
    for (const PurchasableItem& item : Items)
        items.push_back(item.ToDictionary());
    const JsonObject document{{"timestamp", TimeUtil::DateTimeToTimestamp(CatalogTimestamp)}, {"catalog", items}};
    return WriteReplaceable(path, Json::Serialize(document)); // the store tells it anew
}

// The cut comes after the reversal, so what a long id loses is its original beginning: of 50
// characters the last 45 of the reversed text's tail are not kept, only its first 45.
QString GetSanitizedProductId(const QString& productId) {
    QStringList parts = productId.split('.');
    std::ranges::reverse(parts);
    return parts.join('.').left(longestSanitizedId);
}
