#include "sdk/payments/GooglePlayStore.h"

#include "sdk/core/json/Json.h"

#include <QUuid>

namespace {

using GooglePlayLog = Log<GooglePlayStore>;

constexpr double microUnits = 1'000'000; // of a currency
constexpr int32_t serviceDisconnected = 10011;
constexpr int32_t serviceReconnected = 10012;
constexpr int32_t serviceConnected = 10013;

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
    : StoreCommon(bridge, reports),
      _settings(settings) {
    if (objects)
        _billing = objects(BillingClass,
                           {PluginCallbackBridge::EngineObjectName, settings.GooglePublicKey, GetCallbacksInString()});
}

GooglePlayStore::~GooglePlayStore() {
    if (_billing)
        _billing->Call("destroy");
}

// A late answer to an attempt that was given up ends the next one.
Task<Result<>> GooglePlayStore::Initialize() {
    _initialization = std::make_unique<TaskSource<Result<>>>();
    const Task<Result<>> reply = _initialization->GetTask();
    _billing->Call("startServiceConnection");
    const std::optional<Result<>> result = co_await WithTimeout(*this, reply, _settings.StoreInitTimeout);
    if (result)
        co_return *result;
    GooglePlayLog::Warn("GooglePlay Initialize timeout occurred, code=google_play_initialize_timeout.");
    co_return Result<>::Failure("GooglePlay Initialize timeout occurred.");
}

void GooglePlayStore::OnInitialization(const JsonObject& reply) {
    if (_initialization)
        _initialization->Set(reply.GetBool("status")
                                 ? Result<>::Success()
                                 : Result<>::Failure(GetNativeLogCodeMessage(reply.GetInt("errorCode"))));
}

Task<StoreBase::Products> GooglePlayStore::FetchStoreProducts(QStringList ids) {
    _products = std::make_unique<TaskSource<JsonObject>>();
    const Task<JsonObject> reply = _products->GetTask();
    _billing->Call("getProductDetailsAsync", {TextOf(JsonList(ids.begin(), ids.end()))});
    if (ids.isEmpty())
        co_return Products::Failure(FetchStoreProductsError::EmptyResponse);
    const std::optional<JsonObject> products = co_await WithTimeout(*this, reply, _settings.StoreFetchProductsTimeout);
    if (products)
        co_return Parse(*products);
    GooglePlayLog::Warn("GooglePlay FetchProducts timeout occurred, code=google_play_fetch_products_timeout.");
    throw Cancelled();
}

void GooglePlayStore::OnGetProducts(const JsonObject& reply) {
    if (_products)
        _products->Set(reply);
}

StoreBase::Products GooglePlayStore::Parse(const JsonObject& reply) {
    const JsonValue* list = reply.Find("products");
    if (!reply.GetBool("status") || !list || !list->As<JsonList>())
        return Products::Failure(FetchStoreProductsError::InvalidResponse,
                                 "FetchProducts: response has status false or no list of products, "
                                 "code=google_play_get_products_failure");
    std::vector<StoreProduct> products;
    for (const JsonObject& each : reply.GetListOf<JsonObject>("products")) {
        const auto text = [&](const char* name) { return each.GetString(name); };
        StoreProduct product{text("productId"), text("title"), text("description"), text("price")};
        if (!text("price_currency_code").isEmpty())
            product.Currency = text("price_currency_code");
        product.PriceAmount = each.GetDouble("price_amount_micros") / microUnits;
        if (product.IsValid())
            products.push_back(product);
        else
            GooglePlayLog::Warn("StoreProduct is not valid. ProductId={0}. Reason: {1}, "
                                "code=google_play_get_products_failure category=store_product_not_valid",
                                product.ProductId, product.GetErrorReasonString());
    }
    return Products::Success(products);
}

void GooglePlayStore::Purchase(const PurchaseRequest& request) {
    _billing->Call("purchase", {TextOf(JsonObject{{"product_id", request.PurchasableItem.ProductId},
                                                  {"request_id", request.RequestId}}),
                                request.PurchasableItem.Subscription ? "subs" : "inapp", ""});
}

void GooglePlayStore::OnPurchase(const JsonObject& reply) {
    _reports.Send({.Name = "count.iap_purchase",
                   .Kingdom = "purchase",
                   .Phylum = "purchase_callback",
                   .Family = "start",
                   .Milestone = _reports.SessionId});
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
        transaction.Failure = {PurchaseErrorType::PurchaseError, "Item already owned"};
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

Task<Result<>> GooglePlayStore::FinishPurchase(PurchaseData purchase, bool isSubscription) {
    if (purchase.PurchaseToken.isEmpty()) // of a promotion: there is nothing to consume
        co_return Result<>::Success();
    TaskSource<Result<>> source;
    const Task<Result<>> end = source.GetTask();
    _finishing.erase(purchase.PurchaseToken);
    _finishing.emplace(purchase.PurchaseToken, std::move(source));
    _billing->Call("consumeAsync", {TextOf(JsonObject{{"token", purchase.PurchaseToken},
                                                      {"itemType", isSubscription ? "subs" : "inapp"}})});
    co_return co_await end;
}

void GooglePlayStore::OnFinishPurchase(const JsonObject& reply) {
    auto finished = _finishing.extract(reply.GetString("token"));
    if (finished.empty())
        return GooglePlayLog::Warn("CheckAndSetFinishTaskResult: completion source was null");
    finished.mapped().Set(reply.GetBool("status") ? Result<>::Success()
                                                  : Result<>::Failure("ErrorCode = " + reply.GetString("errorCode")));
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

QString GooglePlayStore::GetMessageForNativeLogCode(int32_t code) const {
    static const std::map<int32_t, const char*> messages{
        {-2, "Billing is not supported for this device"},
        {3, "Billing unavailable"},
        {5, "Developer error"},
        {7, "Item already owned"},
        {10000, "Unexpected Exception occurred in the native plugin"},
        {10001, "Remote Exception occurred in the native plugin due to connection error"},
        {10002, "Json parse exception occurred in the native plugin"},
        {10004, "Receipt signature validation failed. Please make sure the GooglePlayKey is valid"},
        {10010, "InAppBillingService is null"},
        {serviceDisconnected, "Google Billing service disconnected"},
        {serviceReconnected, "Google Billing service reconnected"},
        {serviceConnected, "Google Billing service connected"}};
    const auto message = messages.find(code);
    return message == messages.end() ? "Error message not found" : message->second;
}
