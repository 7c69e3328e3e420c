#include "sdk/payments/StoreAccount.h"

#include "sdk/core/util/HttpUtility.h"
#include "sdk/platform/service/ServiceClientBase.h"

#include <QUrl>

namespace {

using AccountLog = Log<StoreAccount>;

constexpr int32_t reclaimMaxRetries = 5;

bool IsApple(Store store) { return store == Store::Apple || store == Store::AppleMac; }

// Google tells each receipt again whenever it is asked.
RetryPolicy ReclaimPolicy(const InAppPurchaseSettings& settings) {
    RetryPolicy policy = settings.Transaction;
    if (!IsApple(settings.Store))
        policy.MaxRetries = reclaimMaxRetries;
    return policy;
}

QDateTime DateIn(const JsonObject& json, const char* key) {
    return QDateTime::fromString(json.GetString(key), Qt::ISODate);
}

} // namespace

SubscriptionInfo SubscriptionInfo::FromDictionary(const JsonObject& json) {
    return {.GameSkuId = json.GetLong("appId", -1),
            .CancelledAt = DateIn(json, "cancelled_at"),
            .CreatedAt = DateIn(json, "created_at"),
            .ExpiresAt = DateIn(json, "expires_at"),
            .RenewedAt = DateIn(json, "renewed_at"),
            .StartedAt = DateIn(json, "started_at"),
            .UpdatedAt = DateIn(json, "updatedAt"),
            .OriginalTransactionIdentifier = json.GetString("original_transaction_id"),
            .PlayerId = json.GetString("playerId"),
            .Xid = json.GetString("xid"),
            .ProductId = json.GetString("product_id"),
            .VendorId = json.GetString("vendor_id")};
}

StoreAccount::StoreAccount(const InAppPurchaseSettings& settings, InAppPurchaser& purchaser,
                           InAppPurchaseServiceBase& service, const ServiceClientBase& client,
                           const PurchaseReports& reports)
    : _settings(settings),
      _purchaser(purchaser),
      _service(service),
      _client(client),
      _reports(reports),
      _reclaiming("StoreAccount.Reclaim", ReclaimPolicy(settings)),
      _askingForEligibility("StoreAccount.GetSubscriptionIntroductoryPricingEligibility",
                            settings.SubscriptionIntroPricingEligibility) {
    _purchaser.Store().restored.Subscribe(lifetime, [this](const StoreReceipts& receipts) { OnRestored(receipts); });
    Start();
}

Task<void> StoreAccount::Start() {
    const bool sellsSubscriptions = _settings.Store == Store::GooglePlay || IsApple(_settings.Store);
    if (co_await _purchaser.Started() && sellsSubscriptions)
        GetSubscriptionIntroductoryPricingEligibility();
}

// --- What was bought before

Task<StoreAccount::Answer<std::vector<TransactionHistory>>> StoreAccount::FetchTransactionHistory(int32_t page,
                                                                                                  int32_t perPage) {
    using History = Answer<std::vector<TransactionHistory>>;
    const auto answer = co_await _service.FetchTransactionHistory(page, perPage);
    const JsonValue* list = answer.IsSuccessful() ? answer.Value().Find("transaction_history") : nullptr;
    if (!list || !list->As<JsonList>()) {
        AccountLog::Warn("Failed to retrieve transaction history");
        co_return answer.IsSuccessful() ? History::Failure("History list could not be found in response")
                                        : History::Failure(answer.Error(), answer.Info().Message());
    }
    std::vector<TransactionHistory> history;
    for (const JsonObject& each : answer.Value().GetListOf<JsonObject>("transaction_history")) {
        QDateTime time = DateIn(each, "occurred_at");
        if (!time.isValid()) {
            AccountLog::Warn("Transaction date {0} is not in an acceptable format", each.GetString("occurred_at"));
            time = TimeUtil::CurrentDateTime();
        }
        history.push_back(
            {each.GetString("transaction_identifier"), each.GetString("os"), each.GetString("product_id"), time});
    }
    std::ranges::sort(history, std::greater(), &TransactionHistory::TransactionDateTimeOffset);
    co_return History::Success(history);
}

Task<StoreAccount::Answer<std::vector<PurchaseRestored>>> StoreAccount::RestorePurchases() {
    if (!_restoring || _restoring->HasEnded())
        _restoring = Restore();
    return *_restoring;
}

Task<StoreAccount::Restored> StoreAccount::Restore() {
    Restored result = Restored::Failure("Store failed to initialize. Could not restore purchases.");
    if (co_await _purchaser.WaitForStore()) {
        _receipts = std::make_unique<TaskSource<StoreReceipts>>();
        const Task<StoreReceipts> answer = _receipts->GetTask();
        if (!_purchaser.Store().RestorePurchases())
            _receipts->Set(StoreReceipts());
        const auto receipts = co_await WithTimeout(*this, answer, _settings.LongestSilence);
        result = co_await Reclaim(receipts.value_or(StoreReceipts()));
    }
    _reports.Send({"count.iap_purchase", "purchase", "restored", result.IsSuccessful() ? "True" : "False"});
    co_return result;
}

// Also without being asked, or when the player waits no longer: what the player owns comes back.
void StoreAccount::OnRestored(const StoreReceipts& receipts) {
    if (receipts.IsUserInitiated && _receipts && !_receipts->GetTask().HasEnded())
        _receipts->Set(receipts);
    else
        Reclaim(receipts);
}

Task<StoreAccount::Restored> StoreAccount::Reclaim(StoreReceipts receipts) {
    if (!receipts.HasSucceeded)
        co_return Restored::Failure("The store has restored nothing.");
    std::vector<PurchaseRestored> restored;
    if (receipts.Receipt.isEmpty() && receipts.Pairs.empty())
        co_return Restored::Success(restored);
    const auto answer =
        co_await _reclaiming.RunTask([this, receipts] { return _service.Reclaim(receipts.Receipt, receipts.Pairs); });
    if (!answer.IsSuccessful())
        co_return Restored::Failure(answer.Error(), answer.Info().Message());
    for (const JsonObject& each : answer.Value().GetListOf<JsonObject>("products")) {
        const PurchaseRestored product{each.GetString("product_id"), each.GetString("type"),
                                       each.GetString("transaction_id")};
        if (product.ProductId.isEmpty() || product.Type.isEmpty() || product.TransactionId.isEmpty())
            AccountLog::Warn("Reclaim:: restore product missing information {0}", product.ProductId);
        else
            restored.push_back(product);
    }
    co_return Restored::Success(restored);
}

// --- Subscriptions

Task<StoreAccount::Answer<std::vector<SubscriptionInfo>>> StoreAccount::GetUserSubscriptions(bool isActive) {
    using Subscriptions = Answer<std::vector<SubscriptionInfo>>;
    const auto answer = co_await _service.GetUserSubscriptions(isActive);
    if (!answer.IsSuccessful())
        co_return Subscriptions::Failure(answer.Error(), answer.Info().Message());
    const JsonValue* list = answer.Value().Find("subscriptions");
    if (!list || !list->As<JsonList>())
        co_return Subscriptions::Failure("Could not parse subscription array. Array is null.");
    std::vector<SubscriptionInfo> subscriptions;
    for (const JsonObject& each : answer.Value().GetListOf<JsonObject>("subscriptions"))
        subscriptions.push_back(SubscriptionInfo::FromDictionary(each));
    co_return Subscriptions::Success(subscriptions);
}

Task<StoreAccount::Answer<std::map<QString, SubscriptionInfo>>>
StoreAccount::GetUserSubscriptionsInformation(bool isActive) {
    const auto answer = co_await GetUserSubscriptions(isActive);
    co_return answer.Map([](const std::vector<SubscriptionInfo>& subscriptions) {
        std::map<QString, SubscriptionInfo> byProduct;
        for (const SubscriptionInfo& subscription : subscriptions)
            byProduct[subscription.ProductId] = subscription;
        return byProduct;
    });
}

Task<void> StoreAccount::GetSubscriptionIntroductoryPricingEligibility() {
    const auto answer =
        co_await _askingForEligibility.RunTask([this] { return _service.GetSubscriptionIntroductoryPricingStatus(); });
    if (answer.IsSuccessful())
        _eligibility = answer.Value();
    else
        AccountLog::Info("GetSubscriptionIntroductoryPricingStatus:: Result is not successful. Message = {0}.",
                         answer.Info().Message());
}

// --- The store in the web

Task<StoreAccount::Answer<PurchasableItemsStatus>> StoreAccount::UpdateWebCurrency(QString currency) {
    return Update(&WebBuyer::Currency, currency, "Currency");
}
Task<StoreAccount::Answer<PurchasableItemsStatus>> StoreAccount::UpdateWebLocale(QString locale) {
    return Update(&WebBuyer::Locale, locale, "Locale");
}
Task<StoreAccount::Answer<PurchasableItemsStatus>> StoreAccount::UpdateWebCountry(QString country) {
    return Update(&WebBuyer::Country, country, "Country");
}

Task<StoreAccount::Answer<PurchasableItemsStatus>> StoreAccount::Update(QString WebBuyer::* field, QString value,
                                                                        QString name) {
    const QString code = " code=iap_update_web_" + name.toLower();
    QStringList reasons;
    if (value.isEmpty())
        reasons += "Unable to update the Web Store's " + name + '.' + code + "_null_or_empty";
    if (_settings.IsActiveStoreMobile())
        reasons += "Unable to update the Locale for Mobile Stores." + code + "_unsupported";
    if (!reasons.isEmpty())
        co_return Answer<PurchasableItemsStatus>::Failure("FetchCatalogFailed", reasons.join('\n'));
    _service.Web.*field = value;
    AccountLog::Info("IAP SDK - Locale, Currency, or Country has changed. Refreshing the catalog.");
    co_return Answer<PurchasableItemsStatus>::Success(co_await _purchaser.FetchProducts());
}

Task<StoreAccount::Answer<BrellData>> StoreAccount::GetBrellData(BrellRequest request) {
    BrellData data;
    if (co_await _purchaser.WaitForStore()) {
        const auto origin = co_await WithTimeout(*this, FindOrigin(), _settings.BrellDataTimeout);
        if (origin && origin->IsSuccessful())
            data = origin->Value();
        else
            AccountLog::Warn("Unable to get to get brell data from store. {0}", origin ? origin->Info().Error() : "");
    }
    co_return GenerateAuthUrl(request, data);
}

// In which country and currency the player buys. Apple knows it for certain; of the others the service makes sure.
Task<StoreAccount::Answer<BrellData>> StoreAccount::FindOrigin() {
    using Origin = Answer<BrellData>;
    if (_settings.Store > Store::Amazon) // there is no store but the one in the web
        co_return Origin::Success({"", _service.Web.Country, _service.Web.Currency});
    const auto& items = _purchaser.PurchasableItems();
    const auto hasPrices = [&] { return !items.empty() && items.front().StoreInfo; };
    if (!hasPrices())
        co_await _purchaser.FetchProducts();
    if (!hasPrices() || items.front().Currency.isEmpty())
        co_return Origin::Failure("FetchProducts unsuccessful. Unable to get currency.");
    const QString currency = items.front().Currency;
    const auto known = co_await _purchaser.Store().GetCountryOfPurchase();
    if (!known.IsSuccessful())
        co_return Origin::Failure(known.Error());
    if (IsApple(_settings.Store) && !known.Value().isEmpty())
        co_return Origin::Success({"", known.Value(), currency});
    const auto answer = co_await _service.GetCountryOfPurchase(currency, IsApple(_settings.Store) ? "" : known.Value());
    if (!answer.IsSuccessful())
        co_return Origin::Failure(answer.Error(), answer.Info().Message());
    co_return Origin::Success(
        {"", answer.Value().GetString("country"), answer.Value().GetString("currency", currency)});
}

StoreAccount::Answer<BrellData> StoreAccount::GenerateAuthUrl(const BrellRequest& request, BrellData data) const {
    const QUrl deepLink(request.DeepLink);
    const auto session = _client.Session();
    if (request.DeepLink.isEmpty() || !deepLink.isValid())
        return Answer<BrellData>::Failure("Invalid deepLinkURI");
    if (!session || !session->HasToken())
        return Answer<BrellData>::Failure("No session is available");
    const auto query = HttpUtility::ParseQueryString(deepLink.query(QUrl::FullyEncoded));
    const auto sender = [&](const char* name) {
        const QString value = HttpUtility::ValueOf(query, name).trimmed();
        if (value.isEmpty())
            AccountLog::Warn("GetBrellData: missing {0} parameter.", name);
        return value;
    };
    std::vector<std::pair<QString, QString>> parameters{
        {"xt", sender("xt")}, {"duuid", sender("duuid")}, {"token", session->Token()}};
    if (request.IncludePlayerId && session->PlayerId())
        parameters.emplace_back("player_id", session->PlayerId()->ToString());
    if (!data.Currency.isEmpty())
        parameters.emplace_back("currency", data.Currency);
    if (!data.CountryOfPurchase.isEmpty())
        parameters.emplace_back("country_of_purchase", data.CountryOfPurchase);
    if (request.IncludeLocale)
        parameters.emplace_back("locale", _service.Web.Locale);
    parameters.insert(parameters.end(), request.AdditionalQueryParameters.begin(),
                      request.AdditionalQueryParameters.end());
    std::ranges::copy_if(query, std::back_inserter(parameters), [](const auto& parameter) {
        return parameter.first.startsWith("utm_") || parameter.first.startsWith("meta");
    });
    data.BrellURI = _settings.CorvaneStoreBaseUrl();
    for (char separator = '?'; const auto& [name, value] : parameters) {
        data.BrellURI += separator + QUrl::toPercentEncoding(name) + '=' + QUrl::toPercentEncoding(value);
        separator = '&';
    }
    _reports.Send({"count.iap_brell_data", "brell_data", data.CountryOfPurchase, data.Currency, parameters[0].second,
                   parameters[1].second, _reports.SessionId});
    return Answer<BrellData>::Success(data);
}
