#pragma once

#include "sdk/core/Timer.h"
#include "sdk/core/tasks/RetryHelper.h"
#include "sdk/payments/CatalogService.h"
#include "sdk/payments/PurchaseReports.h"
#include "sdk/payments/StoreBase.h"

// How complete the purchasable items are.
NAMED_ENUM(PurchasableItemsStatus, CatalogAndStoreProductsNotFetched, StoreProductsNotFetched,
           CatalogProductsNotFetched, Successful, Unknown)

// What can be bought, at the prices that the store tells. After the first time it is fetched again and again.
class StoreCatalog {
public:
    using Source = std::function<Task<FetchCatalogProductsResult>()>; // what is sold today

    StoreCatalog(const InAppPurchaseSettings& settings, StoreBase& store, const PurchaseReports& reports, Source source,
                 Task<bool> started);

    void Begin(); // with what is known before the store has answered
    Task<PurchasableItemsStatus> FetchProducts();

    const std::vector<PurchasableItem>& Items() const { return _items; }
    const PurchasableItem* Find(const QString& productId) const;

    Event<> Updated;

private:
    Task<PurchasableItemsStatus> Refresh();
    Task<PurchasableItemsStatus> FetchWhileWanted();
    Task<PurchasableItemsStatus> FetchOnce();
    Task<std::vector<CatalogProduct>> FetchCatalog();
    Task<std::optional<std::vector<StoreProduct>>> FetchStoreProducts(QStringList ids);
    void Populate(const std::vector<CatalogProduct>& catalog, const std::vector<StoreProduct>& products);
    void Show(const CachedCatalog& catalog);
    void RefreshLater(PurchasableItemsStatus status);

    const InAppPurchaseSettings& _settings;
    StoreBase& _store;
    const PurchaseReports& _reports;
    const Source _source;
    const Task<bool> _started; // whether the store has
    RetryHelper _fetchingProducts;

    std::vector<PurchasableItem> _items;
    std::optional<Task<PurchasableItemsStatus>> _fetching;
    bool _isFetchWanted = false;
    Timer _refresh;
    std::chrono::milliseconds _refreshDelay;

public:
    Lifetime lifetime;
};
