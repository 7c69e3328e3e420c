#include "sdk/payments/AppleStore.h"

#include "sdk/core/json/Json.h"

NAMED_ENUM(SKPaymentTransactionState, Purchasing, Purchased, Failed, Restored, Deferred)

namespace {

using AppleLog = Log<AppleStore>;

constexpr auto errorDomain = "SKErrorDomain";
constexpr int32_t paymentCancelled = 2; // in this domain

const StoreWords& AppleWords(Store store) {
    static constexpr StoreProductKeySchema product{"product_identifier", "localized_name", "localized_desc", "price",
                                                   "currency",           "price_amount"};
    static const StoreWords phone{.Name = "iOS", .Prefix = "ios_", .Product = product};
    static const StoreWords desktop{.Name = "Mac", .Prefix = "mac_", .Product = product};
    return store == Store::AppleMac ? desktop : phone;
}

QString FirstOf(const JsonObject& reply, std::initializer_list<const char*> names) {
    for (const char* name : names) {
        if (const QString text = reply.GetString(name); !text.isEmpty())
            return text;
    }
    return "";
}

} // namespace

AppleStore::AppleStore(const InAppPurchaseSettings& settings, PluginCallbackBridge& bridge,
                       std::unique_ptr<AppleStoreAdapter> adapter, const PurchaseReports& reports)
    : StoreCommon(AppleWords(settings.Store), settings, bridge, reports),
      _adapter(std::move(adapter)) {}

Task<Result<>> AppleStore::Initialize() {
    _adapter->Initialize(PluginCallbackBridge::EngineObjectName, GetCallbacksInString());
    co_return Result<>::Success();
}

Task<StoreBase::Products> AppleStore::FetchStoreProducts(QStringList ids) {
    const Task<Products> answer = ProductsAnswer();
    _adapter->GetProducts(ids.join(','));
    return answer;
}

void AppleStore::Purchase(const PurchaseRequest& request) {
    _adapter->Purchase(request.PurchasableItem.ProductId, request.RequestId);
}

void AppleStore::OnPurchase(const JsonObject& reply) {
    ReportPurchaseCallback();
    const auto state = static_cast<SKPaymentTransactionState>(reply.GetInt("transaction_state"));
    const QString date = reply.GetString("transaction_date");
    TransactionData transaction{.ProductId = reply.GetString("product_identifier"),
                                .Purchase =
                                    PurchaseData{.TransactionId = reply.GetString("transaction_identifier"),
                                                 .ReceiptData = reply.GetString("transaction_receipt"),
                                                 .Date = date,
                                                 .Time = QDateTime::fromString(date, Qt::ISODate).toMSecsSinceEpoch()}};
    switch (state) {
    case SKPaymentTransactionState::Purchasing:
        return;
    case SKPaymentTransactionState::Purchased:
    case SKPaymentTransactionState::Restored:
        transaction.State = TransactionState::Completed;
        return Tell(transaction);
    case SKPaymentTransactionState::Deferred:
        transaction.State = TransactionState::PendingApproval;
        return Tell(transaction);
    case SKPaymentTransactionState::Failed:
        return Tell(FailureOf(reply));
    }
    AppleLog::Warn("Unrecognized iOS transactionState={0} code=ios_store_unknown_txn_state", state);
    Tell({.ProductId = transaction.ProductId});
}

TransactionData AppleStore::FailureOf(const JsonObject& reply) const {
    const int32_t code = reply.GetInt("error_code");
    const QString domain = reply.GetString("error_domain");
    const QString message = reply.GetString("error_message", "unknown");
    TransactionData transaction{.ProductId = reply.GetString("product_identifier"),
                                .State = TransactionState::Cancelled};
    if (domain == errorDomain && code == paymentCancelled)
        return transaction;
    AppleLog::Warn("Purchase failed with ErrorCode={0} Message={1} Domain={2} code={3}", code, message, domain,
                   CodeOf("purchase_failure"));
    transaction.State = TransactionState::Failed;
    transaction.Failure = {PurchaseErrorType::PurchaseError,
                           QString("SKError=%1, Domain=%2, Message=%3").arg(code).arg(domain, message)};
    return transaction;
}

Task<Result<>> AppleStore::FinishPurchase(PurchaseData purchase, PurchasableItem /*item*/) {
    _adapter->FinishPurchase(purchase.TransactionId);
    co_return Result<>::Success();
}

void AppleStore::OnFinishPurchase(const JsonObject& reply) {
    if (reply.GetBool("status"))
        return;
    const QString code = FirstOf(reply, {"errorCode", "error_code", "error_message"});
    const QString domain = reply.GetString("error_domain");
    const QString message = reply.GetString("errorMessage");
    AppleLog::Error("Finish purchase failed with ErrorCode={0} ErrorDomain={1} Message={2}", code, domain, message);
    _reports.Send({"count.iap_finish_purchase", "finishPurchase", "failed", domain, code, message, ""});
}

std::optional<QStringList> AppleStore::InflightPurchases() {
    const JsonObject answer = Json::Object(_adapter->GetInflightPurchases().toUtf8());
    if (answer.GetBool("status")) {
        const auto products = answer.GetListOf<QString>("product_identifiers");
        return QStringList(products.begin(), products.end());
    }
    AppleLog::Error("Error getting inflight purchases: code={0}", CodeOf("get_inflight_purchases_failure"));
    return std::nullopt;
}

bool AppleStore::RestorePurchases() {
    _adapter->RefreshReceipt(true);
    return true;
}

void AppleStore::OnRestorePurchase(const JsonObject& reply) {
    const QString receipt = reply.GetString("transaction_receipt");
    restored.Raise({.HasSucceeded = reply.GetBool("status") && !receipt.isEmpty(),
                    .IsUserInitiated = reply.GetBool("isUserInitiatedRefreshReceipt"),
                    .Receipt = receipt});
}

Task<Result<QString, QString>> AppleStore::GetCountryOfPurchase() {
    co_return Result<QString, QString>::Success(_adapter->GetCountryOfPurchase());
}
