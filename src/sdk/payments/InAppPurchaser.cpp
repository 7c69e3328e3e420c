#include "sdk/payments/InAppPurchaser.h"

#include "sdk/platform/service/ServiceClientBase.h"

namespace {

using IapLog = Log<InAppPurchaser>;
using FetchResult = Result<FetchStoreProductsError, std::vector<StoreProduct>>;

constexpr int mostWarnings = 3; // then the buyer waits no longer
constexpr auto durable = "durable";

QString CachePath(const QString& folder) { return folder.isEmpty() ? QString() : folder + "/IAP/cachedCatalog.json"; }

QString RequestIdOf(const std::optional<PassthroughData>& data) { return data ? data->PurchaseRequestId : QString(); }

std::optional<PurchasableItem> ItemOf(const std::optional<PassthroughData>& data) {
    return data && !data->PurchasableItem.IsEmpty() ? PurchasableItem::FromDictionary(data->PurchasableItem)
                                                    : std::nullopt;
}

} // namespace

InAppPurchaser::InAppPurchaser(const InAppPurchaseSettings& settings, std::unique_ptr<StoreBase> store,
                               InAppPurchaseServiceBase& service, ServiceClientBase& client, Preferences& preferences,
                               const PurchaseReports& reports, Catalog catalog)
    : _settings(settings),
      _store(std::move(store)),
      _service(service),
      _client(client),
      _reports(reports),
      _catalog(std::move(catalog)),
      _screening(settings, service, client, reports),
      _repository(preferences),
      _starting("InAppPurchaser.InitializeStore", settings.StoreInit),
      _fetchingProducts("InAppPurchaser.FetchStoreProducts", settings.StoreCatalog),
      _verifying("InAppPurchaser.CreateTransaction", settings.Transaction),
      _finishing("InAppPurchaser.FinishPurchase", settings.Consume),
      _refreshDelay(settings.RefreshCatalog.InitialDelay) {
    _store->reported.Subscribe(lifetime, [this](const TransactionData& transaction) { OnReported(transaction); });
}

InAppPurchaser::~InAppPurchaser() {
    lifetime.End();
    _store->lifetime.End();
}

// --- The store and its products

Task<void> InAppPurchaser::Initialize() {
    const auto report = [this](const char* phylum, const QString& genus = {}) {
        _reports.Send({"count.iap_initialize", "initialize", phylum, InAppPurchaseSettings::PackageVersion,
                       _settings.GameVersion, genus, _reports.SessionId});
    };
    report("started");
    ForgetExpired();
    const auto cached = CachedCatalog::Load(CachePath(_settings.Folder));
    _reports.Send({.Name = "count.iap_initial_catalog",
                   .Kingdom = "initial_catalog",
                   .Phylum = "load",
                   .Class = cached ? "cached_selected" : "no_catalog",
                   .Family = cached ? "<none>" : "",
                   .Genus = cached ? cached->CatalogTimestamp.toString(Qt::ISODate) : "",
                   .Milestone = _reports.SessionId});
    if (cached)
        Show(*cached);
    if (!_store->IsThere()) {
        IapLog::Warn("There is no store on this device. Using catalog listing without store information.");
        _started.Set(false);
        co_return;
    }
    co_await _client.WaitForReady();
    report("store_started");
    const Result<> result = co_await _starting.RunTask([this] { return StartStore(); });
    if (!result.IsSuccessful()) {
        report("failed", "Max retries");
        IapLog::Error("Begin store initialization failed, code=initialization_failed");
    }
    _started.Set(result.IsSuccessful());
}

Task<Result<>> InAppPurchaser::StartStore() {
    const Result<> result = co_await _store->Initialize();
    _reports.Send({"count.iap_initialize", "initialize", result.IsSuccessful() ? "succeed" : "failed",
                   InAppPurchaseSettings::PackageVersion, _settings.GameVersion,
                   result.IsSuccessful() ? "" : result.Info().Message(), _reports.SessionId});
    if (result.IsSuccessful()) {
        _store->PostInitialize();
        _cleaning.Start(1min, [this] { ForgetFinished(); });
    }
    co_return result;
}

// Whoever wants to buy does not wait for the next attempt.
Task<bool> InAppPurchaser::WaitForStore() {
    _starting.ForceRetryNow();
    const std::optional<bool> isReady = co_await WithTimeout(*this, _started.GetTask(), _settings.StoreInitTimeout);
    if (!isReady)
        IapLog::Warn("Timed out after {0}s waiting for store to initialize. code=store_init_timed_out",
                     _settings.StoreInitTimeout / 1s);
    co_return isReady.value_or(false);
}

const PurchasableItem* InAppPurchaser::Find(const QString& productId) const {
    const auto found = std::ranges::find(_items, productId, &PurchasableItem::ProductId);
    return found == _items.end() ? nullptr : &*found;
}

// One fetch at a time. What the game sells may have changed meanwhile: then it is followed by another one, and whoever
// waits hears of that.
Task<PurchasableItemsStatus> InAppPurchaser::FetchProducts() {
    _refresh.Cancel();
    _isFetchWanted = true;
    if (!_fetching || _fetching->HasEnded())
        _fetching = FetchWhileWanted();
    return *_fetching;
}

Task<PurchasableItemsStatus> InAppPurchaser::FetchWhileWanted() {
    auto status = PurchasableItemsStatus::Unknown;
    while (std::exchange(_isFetchWanted, false))
        status = co_await FetchOnce();
    RefreshLater(status);
    co_return status;
}

Task<PurchasableItemsStatus> InAppPurchaser::FetchOnce() {
    const auto report = [this](const char* phylum, const QString& reason = {}) {
        _reports.Send({.Name = "count.iap_get_products",
                       .Kingdom = "get_products",
                       .Phylum = phylum,
                       .Class = reason,
                       .Milestone = _reports.SessionId});
    };
    report("started");
    const std::optional<bool> isReady = co_await WithTimeout(*this, _started.GetTask(), _settings.StoreInitTimeout);
    if (!isReady.value_or(false)) {
        report("failed", isReady ? "store_init_failed" : "store_init_timed_out");
        co_return PurchasableItemsStatus::CatalogAndStoreProductsNotFetched;
    }
    const std::vector<CatalogProduct> catalog = _catalog();
    QStringList ids;
    for (const CatalogProduct& product : catalog)
        ids += product.ProductId;
    const std::optional<std::vector<StoreProduct>> products = co_await FetchStoreProducts(ids);
    Populate(catalog, products.value_or(std::vector<StoreProduct>()));
    co_return products ? PurchasableItemsStatus::Successful : PurchasableItemsStatus::StoreProductsNotFetched;
}

Task<std::optional<std::vector<StoreProduct>>> InAppPurchaser::FetchStoreProducts(QStringList ids) {
    QString reason;
    try {
        const FetchResult result =
            co_await _fetchingProducts.RunTask([this, ids] { return _store->FetchStoreProducts(ids); });
        if (result.IsSuccessful())
            co_return result.Value();
        IapLog::Warn("Failed fetching store products - {0}", result.Info());
        reason = "store_products_not_found";
    } catch (const Cancelled&) { // it keeps silent
        IapLog::Warn("Fetching store products canceled. code=store_products_failed");
        reason = "store_products_canceled";
    }
    _reports.Send({"count.iap_get_products", "get_products", "failed", reason});
    co_return std::nullopt;
}

// What the store does not tell this time has the price that was known before.
void InAppPurchaser::Populate(const std::vector<CatalogProduct>& catalog, const std::vector<StoreProduct>& products) {
    CachedCatalog fresh{{}, TimeUtil::CurrentDateTime()};
    size_t matched = 0;
    size_t priced = 0;
    for (const CatalogProduct& product : catalog) {
        if (std::ranges::find(fresh.Items, product.ProductId, &PurchasableItem::ProductId) != fresh.Items.end())
            continue; // in two packages of the game
        const auto found = std::ranges::find(products, product.ProductId, &StoreProduct::ProductId);
        const PurchasableItem* known = Find(product.ProductId);
        std::optional<StoreProduct> store = known ? known->StoreInfo : std::nullopt;
        if (found != products.end()) {
            store = *found;
            ++matched;
        }
        priced += store ? 1 : 0;
        fresh.Items.emplace_back(product, store);
    }
    _reports.Send({"count.iap_get_products", "get_products", "succeed", QString::number(catalog.size()),
                   QString::number(matched), QString::number(priced)});
    const bool isSaved = fresh.Save(CachePath(_settings.Folder));
    _reports.Send({.Name = "count.iap_catalog_cache",
                   .Kingdom = "catalog_cache",
                   .Phylum = "save",
                   .Class = isSaved ? "True" : "False",
                   .Milestone = _reports.SessionId});
    if (!isSaved)
        IapLog::Warn("Could not save cached catalog.");
    Show(fresh);
}

void InAppPurchaser::Show(const CachedCatalog& catalog) {
    _items = catalog.Items;
    CatalogUpdated.Raise();
}

void InAppPurchaser::RefreshLater(PurchasableItemsStatus status) {
    if (!_store->IsThere())
        return;
    const RetryPolicy& policy = _settings.RefreshCatalog;
    const bool isGood = status == PurchasableItemsStatus::Successful;
    _refresh.Start(isGood ? policy.MaxRetryDelay : _refreshDelay, [this] { FetchProducts(); });
    const auto longer =
        std::chrono::duration_cast<std::chrono::milliseconds>(_refreshDelay * policy.RetryIntervalMultiplier);
    _refreshDelay = isGood ? policy.InitialDelay : std::min(longer, policy.MaxRetryDelay);
}

// Whatever was paid has a transaction, and stays.
void InAppPurchaser::ForgetExpired() {
    const auto isOver = [](const PassthroughData& data, const QString& transactionId) {
        return transactionId.isEmpty() && PurchaseRequest::HasExpired(data.StartTime);
    };
    for (const PassthroughData& data : _repository.SelectMany(isOver))
        _repository.Remove(data.PurchaseRequestId);
}

// The game was killed after the store had heard that the buyer has his goods: it does not tell of them again.
void InAppPurchaser::ForgetFinished() {
    const auto isOver = [this](const PassthroughData& data, const QString& transactionId) {
        return data.IsAnnounced && !_handled.contains(transactionId);
    };
    for (const PassthroughData& data : _repository.SelectMany(isOver))
        _repository.Remove(data.PurchaseRequestId);
}

// --- One purchase

Task<PurchaseOutcome> InAppPurchaser::Purchase(PurchaseRequest request) {
    const QString& id = request.RequestId;
    const QString product = GetSanitizedProductId(request.PurchasableItem.ProductId);
    const auto report = [&](const char* phylum, const QString& family, const QString& genus, const QString& milestone) {
        _reports.Send({"count.iap_purchase", "purchase", phylum, product, family, genus, milestone});
    };
    report("initiated", _settings.GameVersion, "", id);
    report("initiated_detail", id, "", _reports.SessionId);
    IapLog::Info("purchasing productId={0} requestId={1} sessionId={2}", product, id, _reports.SessionId);
    const PurchaseFailure screening = co_await _screening.Screen(request);
    if (screening.Error != PurchaseErrorType::None) {
        const bool isRisk = screening.Error == PurchaseErrorType::RiskScreenFailed;
        report("risk_rejected", isRisk ? "risk_rejected" : "pre_purchase_unauthorized", "", id);
        co_return Refuse(request, screening);
    }
    if (!co_await WaitForStore())
        co_return Refuse(request, {PurchaseErrorType::NotInitialized, "Store failed to initialize."});
    _repository.Add({id, request.PurchasableItem.ProductId, request.StartTime, request.Metadata,
                     request.PurchasableItem.ToDictionary()});
    report("store_purchase_started", "",
           _settings.DetectIrregularActivity ? _screening.ComputeUserHash() : "UserHashingDisabled", id);
    Waiting& waiting = _waiting[id];
    waiting.silence.Start(_settings.LongestSilence, [this, id] { GiveUp(id); });
    const Task<PurchaseOutcome> end = waiting.end.GetTask();
    _asked = id;
    _store->Purchase(request);
    co_return co_await end;
}

PurchaseOutcome InAppPurchaser::Refuse(const PurchaseRequest& request, const PurchaseFailure& failure) const {
    Report("failed", {request.PurchasableItem.ProductId, TransactionState::Failed, failure, {}},
           PassthroughData{.PurchaseRequestId = request.RequestId}, NameOf(failure.Error));
    return {TransactionState::Failed, failure};
}

void InAppPurchaser::OnResume() {
    if (_started.GetTask().HasEnded() && _store->IsThere())
        _store->OnResume();
    for (auto& [id, waiting] : _waiting) {
        if (!waiting.isAnswered)
            waiting.silence.Start(_settings.SilenceAfterResume, [this, id] { GiveUp(id); });
    }
}

// By value: the timer that says it goes meanwhile.
void InAppPurchaser::GiveUp(QString requestId) {
    IapLog::Warn("The store keeps silent. request_id={0}", requestId);
    EndWaiting(requestId, {TransactionState::Pending});
}

void InAppPurchaser::EndWaiting(const QString& requestId, PurchaseOutcome outcome) {
    auto waiting = _waiting.extract(requestId);
    if (!waiting.empty())
        waiting.mapped().end.Set(std::move(outcome));
}

void InAppPurchaser::OnReported(TransactionData transaction) {
    const std::optional<PassthroughData> data = FindPassthroughData(transaction);
    if (!data && !transaction.Purchase)
        return; // told again
    const QString requestId = RequestIdOf(data);
    if (requestId == _asked)
        _asked.clear();
    if (const auto waiting = _waiting.find(requestId); waiting != _waiting.end()) {
        waiting->second.isAnswered = true;
        waiting->second.silence.Cancel();
    }
    if (data && transaction.ProductId.isEmpty())
        transaction.ProductId = data->ProductId;
    switch (transaction.State) {
    case TransactionState::Completed:
        Complete(transaction, data);
        return;
    case TransactionState::PendingApproval:
        Report("pending_approval", transaction, data, _reports.SessionId);
        return EndWaiting(requestId, {TransactionState::Pending});
    case TransactionState::Cancelled:
        _repository.Remove(requestId);
        Report("cancelled", transaction, data, "");
        return EndWaiting(requestId, {TransactionState::Cancelled});
    case TransactionState::Failed:
        return OnFailed(transaction, data);
    default:
        EndWaiting(requestId, {TransactionState::Pending});
    }
}

// An answer without a purchase belongs to the sheet that was shown last. A purchase is known by its transaction, also
// by the one that it had before it was paid. Else it answers the latest wish for this product that has none yet, and
// that is older than the purchase: whoever wanted the same later has not paid for it.
std::optional<PassthroughData> InAppPurchaser::FindPassthroughData(const TransactionData& transaction) {
    if (!transaction.Purchase)
        return _repository.FindByPurchaseRequestId(_asked);
    const QString& id = transaction.Purchase->TransactionId;
    for (const QString& known : {id, transaction.Purchase->FormerId}) {
        if (const auto data = _repository.FindByTransactionId(known)) {
            if (known != id)
                _repository.Associate(data->PurchaseRequestId, id);
            return data;
        }
    }
    if (_handled.contains(id))
        return std::nullopt; // told again, after all was done
    const auto open = _repository.SelectMany([&](const PassthroughData& data, const QString& transactionId) {
        return transactionId.isEmpty() && data.ProductId == transaction.ProductId;
    });
    const auto latest = std::ranges::max_element(open, {}, [&](const PassthroughData& data) {
        return std::pair(data.StartTime.toMSecsSinceEpoch() <= transaction.Purchase->Time, data.StartTime);
    });
    if (latest == open.end()) {
        IapLog::Info("Unable to find PurchaseRequest for productId={0}, code=purchase_request_is_null",
                     transaction.ProductId);
        return std::nullopt;
    }
    _repository.Associate(latest->PurchaseRequestId, id);
    return *latest;
}

// Without a purchase nothing can follow. With one, the store delivers it again, or pays the player back.
void InAppPurchaser::OnFailed(const TransactionData& transaction, const std::optional<PassthroughData>& data) {
    const QString requestId = RequestIdOf(data);
    if (!transaction.Purchase)
        _repository.Remove(requestId);
    Report("failed", transaction, data, NameOf(transaction.Failure.Error));
    IapLog::Warn("Purchase failed, product_id={0}, request_id={1} transaction_error={2} error_message={3} "
                 "code=purchase_failed",
                 transaction.ProductId, requestId, transaction.Failure.Error, transaction.Failure.Message);
    EndWaiting(requestId, {TransactionState::Failed, transaction.Failure});
}

// --- What was paid

Task<void> InAppPurchaser::Complete(TransactionData transaction, std::optional<PassthroughData> data) {
    const QString id = transaction.Purchase->TransactionId;
    if (!_handled.insert(id).second)
        co_return; // the store tells it again
    if (!data || !data->IsAnnounced) {
        const Result<QString, bool> proof =
            co_await _verifying.RunTask([this, transaction, data] { return Verify(transaction, data); });
        if (!proof.IsSuccessful() || !proof.Value()) {
            _handled.erase(id);
            transaction.Failure =
                proof.IsSuccessful()
                    ? PurchaseFailure{PurchaseErrorType::ReceiptValidationError, "Server receipt validation failed"}
                    : PurchaseFailure{PurchaseErrorType::FinishRetryExceeded, proof.Info().Message()};
            co_return OnFailed(transaction, data);
        }
        if (data)
            Announce(transaction, *data);
    }
    Finish(transaction, data);
}

// Whether the receipt is genuine; a failure if nobody can say it now.
Task<Result<QString, bool>> InAppPurchaser::Verify(TransactionData transaction, std::optional<PassthroughData> data) {
    using Proof = Result<QString, bool>;
    const QString product = GetSanitizedProductId(transaction.ProductId);
    const QString requestId = RequestIdOf(data);
    const auto report = [&](const char* phylum, int64_t value = 1) {
        _reports.Send({.Name = "count.iap_save_transaction",
                       .Kingdom = "save_transaction",
                       .Phylum = phylum,
                       .Class = product,
                       .Milestone = requestId,
                       .Value = value});
    };
    report("validation_started");
    auto answer = Result<CreateTransactionError>::Failure(CreateTransactionError::NetworkFailure);
    try {
        answer = co_await _service.CreateTransaction(transaction, data);
    } catch (const std::exception&) {
        IapLog::Warn("Exception during validation, code=validating_transaction_exception, request_id={0}", requestId,
                     std::current_exception());
    }
    if (answer.IsSuccessful()) {
        report("validation_success", data ? data->StartTime.msecsTo(TimeUtil::CurrentDateTime()) : 0);
        IapLog::Info("Receipt validated RequestId={0}", requestId);
        co_return Proof::Success(true);
    }
    switch (answer.Error()) {
    case CreateTransactionError::InvalidTransaction:
        report("validation_failed");
        IapLog::Info("Receipt validation failed. (this is likely a hacking attempt) request_id={0}", requestId);
        co_return Proof::Success(false);
    case CreateTransactionError::Pending:
        EndWaiting(requestId, {TransactionState::Pending});
        co_return Proof::Failure("Validate Transaction Pending.");
    default:
        Warn(product, requestId, "Validation failed.");
        co_return Proof::Failure("Validate transaction failed, code=validating_transaction_failed, request_id="
                                 + requestId + " product_id=" + product);
    }
}

void InAppPurchaser::Warn(const QString& productId, const QString& requestId, const QString& message) {
    _reports.Send({"count.iap_purchase", "purchase", "warning", productId, message, "", requestId});
    const auto waiting = _waiting.find(requestId);
    if (waiting != _waiting.end() && ++waiting->second.warnings >= mostWarnings)
        EndWaiting(requestId, {TransactionState::Pending});
}

// Noted before it is told: whoever is killed in between hears nothing, and nobody hears it twice.
void InAppPurchaser::Announce(const TransactionData& transaction, PassthroughData data) {
    const QString& requestId = data.PurchaseRequestId;
    data.IsAnnounced = true;
    _repository.Add(data);
    _reports.Send({"count.iap_purchase", "purchase", "completed", GetSanitizedProductId(transaction.ProductId),
                   _reports.SessionId, transaction.Purchase->TransactionId, requestId,
                   data.StartTime.msecsTo(TimeUtil::CurrentDateTime())});
    const QString date = transaction.Purchase->Date;
    if (_waiting.contains(requestId))
        return EndWaiting(requestId, {TransactionState::Completed, {}, date});
    if (const auto item = ItemOf(data))
        Delivered.Raise({data, *item, date});
}

// The game is done with it. The store hears it, however long that takes.
Task<void> InAppPurchaser::Finish(TransactionData transaction, std::optional<PassthroughData> data) {
    const auto report = [&](const char* phylum, const QString& family) {
        _reports.Send({"count.iap_finish_purchase", "finishPurchase", phylum,
                       GetSanitizedProductId(transaction.ProductId), family, transaction.Purchase->TransactionId,
                       RequestIdOf(data)});
    };
    report("initiated", _reports.SessionId);
    const std::optional<PurchasableItem> item = ItemOf(data);
    const bool isSubscription = item && item->Subscription;
    if (!item || item->Type != durable) {
        const Result<> result = co_await _finishing.RunTask(
            [this, transaction, isSubscription] { return FinishOnce(*transaction.Purchase, isSubscription); });
        if (!result.IsSuccessful())
            co_return report("failed", result.Info().Message());
    }
    report("completed", "");
    _repository.Remove(RequestIdOf(data));
}

Task<Result<>> InAppPurchaser::FinishOnce(PurchaseData purchase, bool isSubscription) {
    const std::optional<Result<>> result =
        co_await WithTimeout(*this, _store->FinishPurchase(purchase, isSubscription), _settings.StoreInitTimeout);
    co_return result ? *result : Result<>::Failure("The store keeps silent.");
}

void InAppPurchaser::Report(const char* phylum, const TransactionData& transaction,
                            const std::optional<PassthroughData>& data, const QString& family) const {
    _reports.Send({"count.iap_purchase", "purchase", phylum, GetSanitizedProductId(transaction.ProductId), family,
                   transaction.Purchase ? transaction.Purchase->TransactionId : transaction.Failure.Message,
                   RequestIdOf(data)});
}
