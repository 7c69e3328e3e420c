#include "sdk/payments/StoreCommon.h"

#include "sdk/core/json/Json.h"

using StoreLog = Log<StoreCommon>;

QString StoreCommon::TextOf(const JsonValue& value) { return QString::fromUtf8(Json::Serialize(value)); }

QString StoreCommon::GetCallbacksInString() {
    using Callback = void (StoreCommon::*)(const JsonObject& reply);
    static constexpr std::array<Callback, 7> callbacks{&StoreCommon::OnInitialization, &StoreCommon::OnGetProducts,
                                                       &StoreCommon::OnPurchase,       &StoreCommon::OnRestorePurchase,
                                                       &StoreCommon::OnFinishPurchase, &StoreCommon::OnNativeLog,
                                                       &StoreCommon::OnGetUserData};
    QStringList ids;
    for (const Callback callback : callbacks) {
        const auto answer = [this, callback](const PluginCallbackResult& result) {
            if (const auto reply = Merged(result))
                return (this->*callback)(*reply);
            OnUnreadable(callback);
        };
        ids += _bridge.RegisterPluginCallback(lifetime, answer, true).value_or("");
    }
    return ids.join('|');
}

std::optional<JsonObject> StoreCommon::Merged(const PluginCallbackResult& result) {
    const auto parsed = [](const JsonValue& part) {
        const auto* text = part.As<QString>();
        return text ? Json::Deserialize(text->toUtf8()) : JsonValue();
    };
    auto merged = parsed(result.Data).To<JsonObject>();
    const JsonValue error = parsed(result.Error);
    if (!merged || !error.As<JsonObject>())
        return merged;
    for (const auto& [name, value] : error.As<JsonObject>()->Members()) {
        if (merged->Contains(name))
            StoreLog::Error("GetMergedDataErrorDictionary founds equal key: {0}", name);
        else
            (*merged)[name] = value;
    }
    return merged;
}

// Nobody waits for what will not come; and a purchase may be paid all the same.
void StoreCommon::OnUnreadable(void (StoreCommon::*callback)(const JsonObject&)) {
    StoreLog::Error("The store's answer is no JSON object. code=invalid_response_data");
    if (callback == &StoreCommon::OnPurchase)
        reported.Raise({});
    else if (callback == &StoreCommon::OnGetProducts || callback == &StoreCommon::OnRestorePurchase
             || callback == &StoreCommon::OnGetUserData)
        (this->*callback)({});
}

// --- Its start

Task<Result<>> StoreCommon::InitializationAnswer() {
    _initialization = std::make_unique<TaskSource<Result<>>>();
    const std::optional<Result<>> result =
        co_await WithTimeout(*this, _initialization->GetTask(), _settings.StoreInitTimeout);
    if (result)
        co_return *result;
    StoreLog::Warn("{0} Initialize timeout occurred, code={1}", _words.Name, CodeOf("initialize_timeout"));
    co_return Result<>::Failure(QString(_words.Name) + " Initialize timeout occurred.");
}

void StoreCommon::OnInitialization(const JsonObject& reply) {
    if (_initialization)
        _initialization->Set(reply.GetBool("status")
                                 ? Result<>::Success()
                                 : Result<>::Failure(GetNativeLogCodeMessage(reply.GetInt("errorCode"))));
}

// --- Its products

Task<StoreBase::Products> StoreCommon::ProductsAnswer(size_t batches) {
    if (batches == 0)
        co_return Products::Failure(FetchStoreProductsError::EmptyResponse);
    _query = std::make_unique<ProductQuery>(batches);
    const auto replies = co_await WithTimeout(*this, _query->End.GetTask(), _settings.StoreFetchProductsTimeout);
    if (replies)
        co_return Parse(*replies);
    StoreLog::Warn("{0} FetchProducts timeout occurred, code={1}", _words.Name, CodeOf("fetch_products_timeout"));
    throw Cancelled();
}

void StoreCommon::OnGetProducts(const JsonObject& reply) {
    if (!_query || _query->Replies.size() == _query->Batches)
        return StoreLog::Warn("We got an unexpected batch in OnGetProductsCallback. Too many batches. code={0}",
                              CodeOf("get_products_failure"));
    _query->Replies.push_back(reply);
    if (_query->Replies.size() == _query->Batches)
        _query->End.Set(_query->Replies);
}

// The first bad answer decides.
StoreBase::Products StoreCommon::Parse(const std::vector<JsonObject>& replies) const {
    const QString code = CodeOf("get_products_failure");
    JsonList products;
    for (const JsonObject& reply : replies) {
        if (reply.IsEmpty())
            return Products::Failure(FetchStoreProductsError::CouldNotReachStore,
                                     "FetchProducts: bad response, code=" + code);
        const JsonValue* list = reply.Find("products");
        if (!reply.GetBool("status") || !list || !list->As<JsonList>()
            || (_words.HasAlwaysProducts && list->As<JsonList>()->empty()))
            return Products::Failure(FetchStoreProductsError::InvalidResponse,
                                     "FetchProducts: response has status false or no list of products, code=" + code);
        products.insert(products.end(), list->As<JsonList>()->begin(), list->As<JsonList>()->end());
    }
    return Products::Success(ProductsIn(products, _words.Product, code));
}

// --- Purchases

void StoreCommon::ReportPurchaseCallback() const {
    _reports.Send({.Name = "count.iap_purchase",
                   .Kingdom = "purchase",
                   .Phylum = "purchase_callback",
                   .Class = "",
                   .Family = "start",
                   .Milestone = _reports.SessionId});
}

// What has no id can be neither confirmed nor finished.
void StoreCommon::Tell(TransactionData transaction) {
    if (transaction.Purchase && transaction.Purchase->TransactionId.isEmpty()) {
        transaction.State = TransactionState::Unknown;
        transaction.Purchase.reset();
    }
    reported.Raise(transaction);
}

Task<Result<>> StoreCommon::FinishAnswer(QString id) {
    _finishing.erase(id);
    const Task<Result<>> end = _finishing[id].GetTask();
    co_return co_await end;
}

void StoreCommon::EndFinish(const QString& id, const Result<>& result) {
    auto finished = _finishing.extract(id);
    if (finished.empty())
        return StoreLog::Warn("CheckAndSetFinishTaskResult: completion source was null");
    finished.mapped().Set(result);
}

// --- Its log

QString StoreCommon::GetNativeLogCodeMessage(int32_t code) const {
    const auto message = _words.NativeCodes.find(code);
    const char* text = message != _words.NativeCodes.end() ? message->second
                       : _words.NativeCodes.empty()        ? ""
                                                           : "Error message not found";
    return text + QString(" ResponseCode=") + QString::number(code);
}

void StoreCommon::OnNativeLog(const JsonObject& reply) {
    const int32_t code = reply.GetInt("logCode");
    const int32_t level = reply.GetInt("logLevel");
    if (code == 0)
        return StoreLog::Warn("OnNativeLogCallback:: the answer does not contain required key logCode");
    if (level < static_cast<int32_t>(LogLevel::Trace) || level > static_cast<int32_t>(LogLevel::Error))
        return StoreLog::Warn("OnNativeLogCallback:: invalid log level {0}", level);
    StoreLog::Write(static_cast<LogLevel>(level), "OnNativeLogCallback:: {0}: {1}",
                    reply.GetString("logTag", "UndefinedTag"), GetNativeLogCodeMessage(code));
}
