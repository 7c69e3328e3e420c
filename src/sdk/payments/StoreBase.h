#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/Task.h"
#include "sdk/core/util/Result.h"
#include "sdk/payments/PurchaseRequest.h"
#include "sdk/payments/TransactionData.h"

NAMED_ENUM(FetchStoreProductsError, EmptyResponse = -2210, InvalidResponse = -2220, CouldNotReachStore = -2230,
           InvalidRequest = -2240)

// What the player has bought once and for all, as the store remembers it. Receipts are proofs: none may be logged.
struct StoreReceipts {
    bool HasSucceeded = false;
    bool IsUserInitiated = true;   // a store may tell its receipts by itself, too
    QString Receipt;               // for all purchases together
    std::vector<JsonObject> Pairs; // or each one with its signature
};

// The store of one platform.
//
// Derived classes end the `lifetime` first.
class StoreBase {
public:
    using Products = Result<FetchStoreProductsError, std::vector<StoreProduct>>;

    StoreBase() = default;
    StoreBase(const StoreBase&) = delete;
    StoreBase& operator=(const StoreBase&) = delete;
    virtual ~StoreBase() = default;

    virtual bool IsThere() const = 0; // on this device
    virtual Task<Result<>> Initialize() = 0;
    virtual void PostInitialize() = 0; // then the store reports what was bought and not finished
    virtual Task<Products> FetchStoreProducts(QStringList ids) = 0; // cancelled if the store keeps silent
    virtual void Purchase(const PurchaseRequest& request) = 0;      // its end is reported, maybe after a restart
    virtual Task<Result<>> FinishPurchase(PurchaseData purchase, PurchasableItem item) = 0;
    virtual void OnResume() {}

    // The products that it is selling right now. Nothing from a store that does not tell.
    virtual std::optional<QStringList> InflightPurchases() { return std::nullopt; }
    virtual bool RestorePurchases() { return false; } // then the store tells `restored`; false if it cannot
    // Where the player buys, as the store knows it: empty if it does not.
    virtual Task<Result<QString, QString>> GetCountryOfPurchase() { co_return Result<QString, QString>::Success(""); }

    Event<TransactionData> reported; // an answer to a purchase, or what comes without one
    Event<StoreReceipts> restored;

protected:
    // The products that can be sold; the log tells of the others, with this code.
    static std::vector<StoreProduct> ProductsIn(const JsonList& list, const StoreProductKeySchema& keys,
                                                const QString& code);

public:
    Lifetime lifetime;
};
