#pragma once

#include "sdk/payments/InAppPurchaser.h"

// One transaction of the past, as the maker's payments service knows it. No build uses any of this yet: it is there for
// subscriptions, restored purchases and the store in the web.
struct TransactionHistory {
    QString TransactionId;
    QString os;
    QString ProductId;
    QDateTime TransactionDateTimeOffset; // where it was made

    bool operator==(const TransactionHistory&) const = default;
};

struct PurchaseRestored {
    QString ProductId;
    QString Type;
    QString TransactionId;

    bool operator==(const PurchaseRestored&) const = default;
};

struct SubscriptionInfo {
    int64_t GameSkuId = -1;
    QDateTime CancelledAt; // these are null if nobody knows them
    QDateTime CreatedAt;
    QDateTime ExpiresAt;
    QDateTime RenewedAt;
    QDateTime StartedAt;
    QDateTime UpdatedAt;
    QString OriginalTransactionIdentifier;
    QString PlayerId;
    QString Xid;
    QString ProductId;
    QString VendorId;

    static SubscriptionInfo FromDictionary(const JsonObject& json);
};

// The way to the maker's store in the web, with the player's token in it: whoever has the link is the player.
struct BrellData {
    QString BrellURI;
    QString CountryOfPurchase;
    QString Currency;
};

struct BrellRequest {
    QString DeepLink; // the link that led the player here, which tells where the player comes from
    bool IncludePlayerId = true;
    bool IncludeLocale = true;
    std::vector<std::pair<QString, QString>> AdditionalQueryParameters = {};
};

// What a player has at the store besides the purchase of the moment: past purchases, subscriptions, products that are
// bought once and for all, and the maker's store in the web.
class StoreAccount {
public:
    template <class Value> using Answer = Result<QString, Value>;

    StoreAccount(const InAppPurchaseSettings& settings, InAppPurchaser& purchaser, InAppPurchaseServiceBase& service,
                 const ServiceClientBase& client, const PurchaseReports& reports);

    Task<Answer<std::vector<TransactionHistory>>> FetchTransactionHistory(int32_t page = 1, int32_t perPage = 100);
    Task<Answer<std::vector<PurchaseRestored>>> RestorePurchases(); // the store may ask the player to log in

    Task<Answer<std::vector<SubscriptionInfo>>> GetUserSubscriptions(bool isActive);
    Task<Answer<std::map<QString, SubscriptionInfo>>> GetUserSubscriptionsInformation(bool isActive); // by product
    // Whether the player still gets a subscription's first price, by product. Empty until the service has told it.
    const JsonObject& SubscriptionIntroductoryPricingEligibility() const { return _eligibility; }
    Task<void> GetSubscriptionIntroductoryPricingEligibility();

    // A store in the web does not know by itself where its buyer is; a phone's does. Then the prices are fetched anew.
    Task<Answer<PurchasableItemsStatus>> UpdateWebCurrency(QString currency);
    Task<Answer<PurchasableItemsStatus>> UpdateWebLocale(QString locale);
    Task<Answer<PurchasableItemsStatus>> UpdateWebCountry(QString country);

    Task<Answer<BrellData>> GetBrellData(BrellRequest request);

private:
    using Restored = Answer<std::vector<PurchaseRestored>>;

    Task<void> Start();
    void OnRestored(const StoreReceipts& receipts);
    Task<Restored> Restore();
    Task<Restored> Reclaim(StoreReceipts receipts);
    Task<Answer<PurchasableItemsStatus>> Update(QString WebBuyer::* field, QString value, QString name);
    Task<Answer<BrellData>> FindOrigin();
    Answer<BrellData> GenerateAuthUrl(const BrellRequest& request, BrellData data) const;

    const InAppPurchaseSettings& _settings;
    InAppPurchaser& _purchaser;
    InAppPurchaseServiceBase& _service;
    const ServiceClientBase& _client;
    const PurchaseReports& _reports;
    RetryHelper _reclaiming;
    RetryHelper _askingForEligibility;
    JsonObject _eligibility;
    std::optional<Task<Restored>> _restoring;
    std::unique_ptr<TaskSource<StoreReceipts>> _receipts; // while the player waits for them

public:
    Lifetime lifetime;
};
