#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/Task.h"
#include "sdk/core/util/Result.h"
#include "sdk/payments/PurchaseRequest.h"
#include "sdk/payments/TransactionData.h"

NAMED_ENUM(FetchStoreProductsError, EmptyResponse = -2210, InvalidResponse = -2220, CouldNotReachStore = -2230,
           InvalidRequest = -2240)

// The store of one platform.
//
// Heirs end the `lifetime` first.
class StoreBase {
public:
    using Products = Result<FetchStoreProductsError, std::vector<StoreProduct>>;

    StoreBase() = default;
    StoreBase(const StoreBase&) = delete;
    StoreBase& operator=(const StoreBase&) = delete;
    virtual ~StoreBase() = default;

    virtual bool IsThere() const = 0; // on this device
    virtual Task<Result<>> Initialize() = 0;
    virtual void PostInitialize() = 0;                              // then it reports what was bought and not finished
    virtual Task<Products> FetchStoreProducts(QStringList ids) = 0; // cancelled if it keeps silent
    virtual void Purchase(const PurchaseRequest& request) = 0;      // its end is reported, maybe after a restart
    virtual Task<Result<>> FinishPurchase(PurchaseData purchase, bool isSubscription) = 0;
    virtual void OnResume() {}

    Event<TransactionData> reported; // an answer to a purchase, or what comes without one

    Lifetime lifetime;
};
