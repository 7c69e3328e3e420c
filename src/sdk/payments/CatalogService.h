#pragma once

#include "sdk/core/tasks/RetryHelper.h"
#include "sdk/payments/InAppPurchaseSettings.h"
#include "sdk/payments/PurchasableItem.h"

class WebClient;

NAMED_ENUM(FetchCatalogProductsError, RequestFailed = -2100, EmptyResponse = -2110, InvalidResponse = -2120,
           InvalidDigest = -2130, NoProducts = -2140)

// What an application sells, and since when.
struct Catalog {
    std::vector<CatalogProduct> Products;
    QDateTime Timestamp;

    static Catalog FromDictionary(const JsonObject& document); // the log tells what is left out
};

using FetchCatalogProductsResult = Result<FetchCatalogProductsError, Catalog>;

// Downloads what the maker's back office says that this application sells, for a game that has no list of its own. Only
// a list that the maker has signed counts.
class CatalogService {
public:
    CatalogService(WebClient& web, const InAppPurchaseSettings& settings);

    Task<FetchCatalogProductsResult> FetchProducts();
    FetchCatalogProductsResult ParseProducts(const QByteArray& response) const;

private:
    Task<Result<QString, QByteArray>> Download();

    WebClient& _web;
    const InAppPurchaseSettings& _settings;
    RetryHelper _downloading;

public:
    Lifetime lifetime;
};
