#pragma once

#include "sdk/core/Task.h"
#include "sdk/core/util/Result.h"
#include "sdk/payments/PassthroughDataRepository.h"
#include "sdk/payments/PurchaseRequest.h"
#include "sdk/payments/TransactionData.h"

// Why a transaction was not confirmed. After `Pending` and `NetworkFailure` it is asked again.
NAMED_ENUM(CreateTransactionError, NoUserAuth = 1, Pending = 202, InvalidTransaction = 428, NetworkFailure = 500)

// Where and how somebody buys in a web store. A phone's store knows it by itself.
struct WebBuyer {
    QString Currency = "USD";
    QString Locale = "en_US";
    QString Country = "US";
    QStringList Vendors; // that may take the buyer's money, such as "STRIPE"
    QString Language;
    QString Token; // of the buyer, for that store: never to be logged
};

// A genuine transaction, and what the service knows of the request behind it: nothing if the request's id is empty.
struct ConfirmedTransaction {
    QString TransactionId;
    QString PurchaseRequestId;
    JsonObject Metadata;
    std::optional<::PurchasableItem> PurchasableItem;
};

using CreateTransactionResult = Result<CreateTransactionError, ConfirmedTransaction>;

// Decides whether a player may buy, and whether a receipt is genuine. A service that screens nobody lets everybody buy.
//
// Derived classes end the `lifetime` first.
class InAppPurchaseServiceBase {
public:
    using Answer = Result<QString, JsonObject>;

    InAppPurchaseServiceBase() = default;
    InAppPurchaseServiceBase(const InAppPurchaseServiceBase&) = delete;
    InAppPurchaseServiceBase& operator=(const InAppPurchaseServiceBase&) = delete;
    virtual ~InAppPurchaseServiceBase() = default;

    virtual Task<Answer> InitializePurchase(PurchaseRequest /*request*/) {
        co_return Answer::Success({{"screen_result", JsonObject{{"success", true}}}});
    }
    virtual Task<Answer> ScreenUser(QString /*storeName*/) { co_return Answer::Success({}); }
    virtual Task<CreateTransactionResult> CreateTransaction(TransactionData transaction,
                                                            std::optional<PassthroughData> data) = 0;
    virtual Task<Answer> FailedTransaction(TransactionData /*transaction*/, std::optional<PassthroughData> /*data*/) {
        co_return Answer::Failure("IAP Service does not track failed transactions");
    }

    // What only the maker's own service can tell: a game without it sells all the same.
    virtual Task<Answer> FetchProducts(QStringList /*productIds*/) {
        co_return Answer::Failure("Fetch Products called only from simulation store and it is not in use in test mode");
    }
    virtual Task<Answer> FetchTransactionHistory(int32_t /*page*/, int32_t /*perPage*/) {
        co_return Answer::Failure("History not available");
    }
    virtual Task<Answer> Reclaim(QString /*receipts*/, std::vector<JsonObject> /*receiptPairs*/) {
        co_return Answer::Failure("No reclaim action available in the game");
    }
    virtual Task<Answer> GetSubscriptionIntroductoryPricingStatus() { co_return Answer::Success({}); }
    virtual Task<Answer> GetUserSubscriptions(bool /*isActive*/) {
        co_return Answer::Failure("Task faulted or cancelled.");
    }
    virtual Task<Answer> GetCountryOfPurchase(QString /*currency*/, QString /*preferredCountry*/) {
        co_return Answer::Failure("No country of purchase available in the game");
    }

    WebBuyer Web;

    Lifetime lifetime;
};
