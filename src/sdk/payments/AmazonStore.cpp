#include "sdk/payments/AmazonStore.h"

#include "sdk/core/json/Json.h"

namespace {

using AmazonLog = Log<AmazonStore>;

constexpr int32_t unexpectedException = 10000;

} // namespace

AmazonStore::AmazonStore(const InAppPurchaseSettings& settings, PluginCallbackBridge& bridge,
                         const NativeObjects& objects, const PurchaseReports& reports)
    : StoreCommon(bridge, reports),
      _settings(settings) {
    if (objects)
        _billing = objects(BillingClass, {PluginCallbackBridge::EngineObjectName});
    if (_billing)
        _billing->Call("setCallback", {GetCallbacksInString()});
}

AmazonStore::~AmazonStore() {
    if (_billing)
        _billing->Call("unbindService");
}

Task<Result<>> AmazonStore::Initialize() {
    _initialization = std::make_unique<TaskSource<Result<>>>();
    const Task<Result<>> reply = _initialization->GetTask();
    _billing->Call("bindService");
    const std::optional<Result<>> result = co_await WithTimeout(*this, reply, _settings.StoreInitTimeout);
    if (result)
        co_return *result;
    AmazonLog::Warn("Amazon Initialize timeout occurred, code=amazon_initialize_timeout.");
    co_return Result<>::Failure("Amazon Initialize timeout occurred.");
}

void AmazonStore::OnInitialization(const JsonObject& reply) {
    if (_initialization)
        _initialization->Set(reply.GetBool("status")
                                 ? Result<>::Success()
                                 : Result<>::Failure(GetNativeLogCodeMessage(reply.GetInt("errorCode"))));
}

void AmazonStore::PostInitialize() { _billing->Call("getPurchases", {TextOf(JsonObject{{"reset", false}})}); }

// One question at a time. Whoever gets no answer makes room for the next one.
Task<StoreBase::Products> AmazonStore::FetchStoreProducts(QStringList ids) {
    return _queries.Lock([this, ids] { return Fetch(ids); });
}

Task<StoreBase::Products> AmazonStore::Fetch(QStringList ids) {
    if (ids.isEmpty())
        co_return Products::Failure(FetchStoreProductsError::EmptyResponse);
    _query = std::make_unique<Query>();
    _query->Batches = (ids.size() + MaxSkuRequest - 1) / MaxSkuRequest;
    const Task<std::vector<JsonObject>> end = _query->End.GetTask();
    for (qsizetype first = 0; first < ids.size(); first += MaxSkuRequest) {
        const QStringList batch = ids.mid(first, MaxSkuRequest);
        _billing->Call("getItemSkus", {TextOf(JsonList(batch.begin(), batch.end()))});
    }
    const auto replies = co_await WithTimeout(*this, end, _settings.StoreFetchProductsTimeout);
    if (replies)
        co_return Parse(*replies);
    AmazonLog::Warn("Amazon FetchProducts timeout occurred, code=amazon_fetch_products_timeout.");
    throw Cancelled();
}

void AmazonStore::OnGetProducts(const JsonObject& reply) {
    if (!_query || std::ssize(_query->Replies) == _query->Batches)
        return AmazonLog::Error("We got an unexpected batch in OnGetProductsCallback. Too many batches. "
                                "code=amazon_get_products_failure");
    _query->Replies.push_back(reply);
    if (std::ssize(_query->Replies) == _query->Batches)
        _query->End.Set(_query->Replies);
}

StoreBase::Products AmazonStore::Parse(const std::vector<JsonObject>& replies) {
    std::vector<StoreProduct> products;
    for (const JsonObject& reply : replies) {
        if (!reply.GetBool("status") || reply.GetList("products").empty())
            return Products::Failure(FetchStoreProductsError::InvalidResponse, "products was missing from an answer");
        for (const JsonObject& each : reply.GetListOf<JsonObject>("products")) {
            const StoreProduct product{each.GetString("product_id"), each.GetString("title"),
                                       each.GetString("description"), each.GetString("price")};
            if (!product.IsValid())
                AmazonLog::Warn("StoreProducts is not valid. ProductId={0}, code=amazon_get_products_failure "
                                "category=store_product_not_valid",
                                product.ProductId);
            else if (std::ranges::find(products, product) == products.end())
                products.push_back(product);
        }
    }
    return Products::Success(products);
}

void AmazonStore::Purchase(const PurchaseRequest& request) {
    _billing->Call("purchase", {TextOf(JsonObject{{"product_id", request.PurchasableItem.ProductId}})});
}

void AmazonStore::OnPurchase(const JsonObject& reply) {
    _reports.Send({.Name = "count.iap_purchase",
                   .Kingdom = "purchase",
                   .Phylum = "purchase_callback",
                   .Family = "start",
                   .Milestone = _reports.SessionId});
    TransactionData transaction{.ProductId = reply.GetString("product_id"), .State = TransactionState::Completed};
    const int32_t code = reply.GetInt("errorCode");
    if (reply.GetBool("status")) {
        const QString date = reply.GetString("purchase_date");
        transaction.Purchase = PurchaseData{.TransactionId = reply.GetString("receipt_id"),
                                            .Date = date,
                                            .Time = QDateTime::fromString(date, Qt::ISODate).toMSecsSinceEpoch(),
                                            .UserId = reply.GetString("user_id")};
    } else if (code == 0 || code == unexpectedException) { // so it says that the player has changed his mind
        transaction.State = TransactionState::Cancelled;
    } else {
        transaction.State = TransactionState::Failed;
        transaction.Failure = {PurchaseErrorType::PurchaseError,
                               "OnPurchaseCallback exception occurred: " + GetNativeLogCodeMessage(code)};
    }
    reported.Raise(transaction);
}

Task<Result<>> AmazonStore::FinishPurchase(PurchaseData purchase, bool /*isSubscription*/) {
    TaskSource<Result<>> source;
    const Task<Result<>> end = source.GetTask();
    _finishing.erase(purchase.TransactionId);
    _finishing.emplace(purchase.TransactionId, std::move(source));
    _billing->Call("consume",
                   {TextOf(JsonObject{{"receipt_id", purchase.TransactionId}, {"fulfillment_result", "FULFILLED"}})});
    co_return co_await end;
}

void AmazonStore::OnFinishPurchase(const JsonObject& reply) {
    auto finished = _finishing.extract(reply.GetString("receipt_id"));
    if (!finished.empty())
        finished.mapped().Set(reply.GetBool("status")
                                  ? Result<>::Success()
                                  : Result<>::Failure(GetNativeLogCodeMessage(reply.GetInt("errorCode"))));
}

QString AmazonStore::GetMessageForNativeLogCode(int32_t code) const {
    static const std::map<int32_t, const char*> messages{
        {unexpectedException, "Unexpected Exception occurred in the native plugin"},
        {10001, "Remote Exception occurred in the native plugin due to connection error"},
        {10002, "Json parse exception occurred in the native plugin"},
        {10007, "Amazon native product data response failed"},
        {10008, "Amazon native purchase response failed"},
        {10009, "Amazon native purchase updates response failed"},
        {10014, "Amazon native user data response failed"}};
    const auto message = messages.find(code);
    return message == messages.end() ? "Error message not found" : message->second;
}
