#include "sdk/payments/GooglePlayStore.h"

#include "sdk/core/json/Json.h"

#include <QUuid>

namespace {

using GooglePlayLog = Log<GooglePlayStore>;

constexpr int32_t serviceDisconnected = 10011;
constexpr int32_t serviceReconnected = 10012;
constexpr int32_t serviceConnected = 10013;
constexpr auto durable = "durable"; // a product that is never used up

const StoreWords& GooglePlayWords() {
    static const StoreWords words{
        .Name = "GooglePlay",
        .Prefix = "google_play_",
        .Product = {"productId", "title", "description", "price", "price_currency_code", "price_amount_micros",
                    1'000'000},
        .NativeCodes = {{-2, "Billing is not supported for this device"},
                        {3, "Billing unavailable"},
                        {5, "Developer error"},
                        {7, PurchaseFailure::AlreadyOwned},
                        {10000, "Unexpected Exception occurred in the native plugin"},
                        {10001, "Remote Exception occurred in the native plugin due to connection error"},
                        {10002, "Json parse exception occurred in the native plugin"},
                        {10004, "Receipt signature validation failed. Please make sure the GooglePlayKey is valid"},
                        {10010, "InAppBillingService is null"},
                        {serviceDisconnected, "Google Billing service disconnected"},
                        {serviceReconnected, "Google Billing service reconnected"},
                        {serviceConnected, "Google Billing service connected"}}};
    return words;
}

PurchaseData PurchaseOf(const PurchaseGoogleCallbackResponse& response) {
    PurchaseData purchase{.TransactionId = response.OrderId,
                          .FormerId = response.HashOfToken(),
                          .ReceiptData = response.PurchaseData,
                          .Date = response.ISO8601_PurchaseTime(),
                          .Time = response.PurchaseTime,
                          .Signature = response.Signature,
                          .PurchaseToken = response.PurchaseToken};
    if (purchase.TransactionId.isEmpty()) {
        GooglePlayLog::Info(
            "Order id is empty. Assumed this is a Google promotion order, code=google_play_order_id_missing, "
            "category=assuming_google_promo");
        purchase.TransactionId = "Google_Promo_" + QUuid::createUuid().toString(QUuid::WithoutBraces);
    }
    return purchase;
}

} // namespace

GooglePlayStore::GooglePlayStore(const InAppPurchaseSettings& settings, PluginCallbackBridge& bridge,
                                 const NativeObjects& objects, const PurchaseReports& reports)
    : StoreCommon(GooglePlayWords(), settings, bridge, reports) {
    if (objects)
        _billing = objects(BillingClass,
                           {PluginCallbackBridge::EngineObjectName, settings.GooglePublicKey, GetCallbacksInString()});
}

GooglePlayStore::~GooglePlayStore() {
    if (_billing)
        _billing->Call("destroy");
}

Task<Result<>> GooglePlayStore::Initialize() {
    const Task<Result<>> answer = InitializationAnswer();
    _billing->Call("startServiceConnection");
    return answer;
}

Task<StoreBase::Products> GooglePlayStore::FetchStoreProducts(QStringList ids) {
    const Task<Products> answer = ProductsAnswer(ids.isEmpty() ? 0 : 1);
    _billing->Call("getProductDetailsAsync", {TextOf(JsonList(ids.begin(), ids.end()))});
    return answer;
}

void GooglePlayStore::Purchase(const PurchaseRequest& request) {
    _billing->Call("purchase", {TextOf(JsonObject{{"product_id", request.PurchasableItem.ProductId},
                                                  {"request_id", request.RequestId}}),
                                request.PurchasableItem.Subscription ? "subs" : "inapp", ""});
}

void GooglePlayStore::OnPurchase(const JsonObject& reply) {
    ReportPurchaseCallback();
    const auto response = PurchaseGoogleCallbackResponse::Parse(reply);
    if (response.IsPurchaseAlreadyOwned())
        _billing->Call("getPurchases");
    reported.Raise(TransactionOf(response));
}

TransactionData GooglePlayStore::TransactionOf(const PurchaseGoogleCallbackResponse& response) const {
    TransactionData transaction{.ProductId = response.ProductId, .State = TransactionState::Failed};
    const bool isPending = response.IsPurchaseStatePending();
    const bool isBought = isPending || response.IsPurchaseSuccess();
    const bool isForSomething = !response.ProductId.isEmpty(); // a receipt for nothing is none
    if (isForSomething && (isBought || !response.OrderId.isEmpty()))
        transaction.Purchase = PurchaseOf(response);
    if (isBought && isForSomething && !response.DoNotCreateTransaction)
        transaction.State = isPending ? TransactionState::PendingApproval : TransactionState::Completed;
    else if (response.IsPurchaseCancelled())
        transaction.State = TransactionState::Cancelled;
    else if (response.IsPurchaseAlreadyOwned())
        transaction.Failure = {PurchaseErrorType::PurchaseError, PurchaseFailure::AlreadyOwned};
    else
        transaction.Failure = {response.IsGooglePlayTooOld() ? PurchaseErrorType::GooglePlayVersionTooOld
                                                             : PurchaseErrorType::PurchaseError,
                               FailureText(response)};
    return transaction;
}

// By its codes only: the game reads them, and what the platform says beside may hold a token.
QString GooglePlayStore::FailureText(const PurchaseGoogleCallbackResponse& response) const {
    using Response = PurchaseGoogleCallbackResponse;
    const QString code = QString::number(response.ResponseCode);
    if (response.ResultCode != Response::ResultOk && response.ResultCode != Response::ResultCancelled)
        return "Purchase failed due to invalid result code. ResultCode=" + QString::number(response.ResultCode);
    if (response.ResponseCode <= Response::BillingResponseResultUserCanceled)
        return "NativeError=" + GetNativeLogCodeMessage(response.ErrorCode);
    if (response.IsGooglePlayTooOld())
        return "GooglePlay version too low. ResponseCode=" + code;
    return "GooglePlay reported an error. ResponseCode=" + code;
}

Task<Result<>> GooglePlayStore::FinishPurchase(PurchaseData purchase, PurchasableItem item) {
    if (item.Type == durable || purchase.PurchaseToken.isEmpty()) // that of a promotion has none
        co_return Result<>::Success();
    const Task<Result<>> answer = FinishAnswer(purchase.PurchaseToken);
    _billing->Call("consumeAsync", {TextOf(JsonObject{{"token", purchase.PurchaseToken},
                                                      {"itemType", item.Subscription ? "subs" : "inapp"}})});
    co_return co_await answer;
}

bool GooglePlayStore::RestorePurchases() {
    _billing->Call("reclaim");
    return true;
}

void GooglePlayStore::OnFinishPurchase(const JsonObject& reply) {
    EndFinish(reply.GetString("token"), reply.GetBool("status")
                                            ? Result<>::Success()
                                            : Result<>::Failure("ErrorCode = " + reply.GetString("errorCode")));
}

// Each receipt stands behind its signature.
void GooglePlayStore::OnRestorePurchase(const JsonObject& reply) {
    StoreReceipts receipts{.HasSucceeded = reply.GetBool("status")};
    for (const auto& [signature, receipt] : reply.GetObject("receipts").Members())
        receipts.Pairs.push_back({{"receipt_data", receipt}, {"receipt_signature", signature}});
    restored.Raise(receipts);
}

void GooglePlayStore::OnNativeLog(const JsonObject& reply) {
    StoreCommon::OnNativeLog(reply);
    const int32_t code = reply.GetInt("logCode");
    const char* state = code == serviceDisconnected || code == -1 ? "disconnected"
                        : code == serviceReconnected              ? "Reconnected"
                        : code == serviceConnected                ? "Connected"
                                                                  : nullptr;
    if (state)
        _reports.Send({.Name = "count.iap_native_plugin_android",
                       .Kingdom = "native_plugin_android",
                       .Phylum = "state_change",
                       .Class = state,
                       .Milestone = _reports.SessionId});
}
