#pragma once

#include "sdk/core/Task.h"
#include "sdk/core/util/Result.h"
#include "sdk/payments/PassthroughDataRepository.h"
#include "sdk/payments/PurchaseRequest.h"
#include "sdk/payments/TransactionData.h"

// Why a transaction was not confirmed. After `Pending` and `NetworkFailure` it is asked again.
NAMED_ENUM(CreateTransactionError, NoUserAuth = 1, Pending = 202, InvalidTransaction = 428, NetworkFailure = 500)

// Who decides whether somebody may buy, and whether a receipt is genuine. Without a service of its own for the first,
// everybody may.
//
// Heirs end the `lifetime` first.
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
    virtual Task<Result<CreateTransactionError>> CreateTransaction(TransactionData transaction,
                                                                   std::optional<PassthroughData> data) = 0;

    Lifetime lifetime;
};
