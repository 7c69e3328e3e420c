#pragma once

#include "sdk/core/Timer.h"
#include "sdk/payments/PurchaseScreening.h"
#include "sdk/payments/StoreCatalog.h"

#include <map>

// How a purchase has ended for whoever waits for it. After `Pending` it is open whether it will be paid; if it is, the
// goods come as a late delivery.
struct PurchaseOutcome {
    TransactionState State = TransactionState::Failed; // or Completed, Cancelled, Pending
    PurchaseFailure Failure = {};
    QString Date = {}; // of a completed one, as the store tells it
};

// A purchase that was confirmed when nobody waited any more, maybe after a restart.
struct LateDelivery {
    PassthroughData Request;
    ::PurchasableItem PurchasableItem;
    QString Date;
};

// What testers want to know of the purchases on their way.
struct DiagnosticInfo {
    QString ActiveStoreName;
    bool IsActiveStoreMobile = false;
    bool IsStoreInitialized = false;
    int32_t PendingSave = 0;     // paid, and not confirmed yet
    int32_t PendingComplete = 0; // confirmed, and the store has not heard of it
};

// Buys at the platform's store. Each purchase takes the same road, once: screening, the store's sheet, the proof of the
// receipt, the news to the buyer, and only then the store hears that the goods have arrived. What is on its way stands
// on the device, so the road goes on after a restart:
//
//     const PurchaseOutcome outcome = co_await purchaser.Purchase({item, {{"uid", user.UserId}}});
class InAppPurchaser {
public:
    InAppPurchaser(const InAppPurchaseSettings& settings, std::unique_ptr<StoreBase> store,
                   InAppPurchaseServiceBase& service, ServiceClientBase& client, Preferences& preferences,
                   const PurchaseReports& reports, StoreCatalog::Source catalog);
    ~InAppPurchaser();

    Task<void> Initialize(); // once; ends when the store has started

    Task<PurchaseOutcome> Purchase(PurchaseRequest request); // always ends
    Task<PurchasableItemsStatus> FetchProducts() { return _catalog.FetchProducts(); }
    Task<bool> WaitForStore(); // not for long; false without a store
    Task<bool> Started() const { return _started.GetTask(); }
    StoreBase& Store() const { return *_store; }
    void OnResume();    // the player is back in the game
    void ProveAgain();  // what nobody could confirm for a long time
    void StopWaiting(); // the player has gone: open purchases end as cancelled, and what is paid comes later

    const std::vector<PurchasableItem>& PurchasableItems() const { return _catalog.Items(); }
    const PurchasableItem* Find(const QString& productId) const { return _catalog.Find(productId); }
    bool HasOpenPayment(const QString& productId) const; // paid, and not confirmed yet
    const DiagnosticInfo& GetDiagnosticInfo() const { return _diagnostics; }

    Event<> CatalogUpdated;
    Event<LateDelivery> Delivered;
    Event<> DeliveredUnknown; // something was paid, but this device does not know the request behind it

private:
    struct Waiting {
        TaskSource<PurchaseOutcome> end;
        bool hasStoreAnswered = false; // what is left is the proof
        Timer patience;
        int warnings = 0;
    };

    Task<Result<>> StartStore();
    void ForgetExpired();
    void ForgetFinished();
    void ForgetUnknown(const QStringList& inflight);

    Task<InAppPurchaseServiceBase::Answer> InitializePurchase(PurchaseRequest request);
    Task<PurchaseFailure> FindObstacle(PurchaseRequest request);
    bool IsInflight(const PurchaseRequest& request); // the store is selling the same just now
    Task<PurchaseOutcome> PurchaseAtStore(const PurchaseRequest& request);
    PurchaseOutcome Refuse(const PurchaseRequest& request, const PurchaseFailure& failure);
    void OnReported(TransactionData transaction);
    std::optional<PassthroughData> FindPassthroughData(const TransactionData& transaction);
    void EndWaiting(const QString& requestId, PurchaseOutcome outcome);
    void GiveUp(QString requestId);
    void OnFailed(const TransactionData& transaction, const std::optional<PassthroughData>& data);
    PurchaseOutcome Fail(const TransactionData& transaction, const std::optional<PassthroughData>& data);

    using Proof = Result<QString, std::optional<ConfirmedTransaction>>; // nothing for a forged receipt

    Task<void> Complete(TransactionData transaction, std::optional<PassthroughData> data);
    Task<Proof> Verify(TransactionData transaction, std::optional<PassthroughData> data);
    void Warn(const QString& productId, const QString& requestId, const QString& message);
    std::optional<PassthroughData> Corrected(const TransactionData& transaction, std::optional<PassthroughData> data,
                                             const ConfirmedTransaction& confirmed);
    void Announce(const TransactionData& transaction, const std::optional<PassthroughData>& data);
    Task<void> Finish(TransactionData transaction, std::optional<PassthroughData> data);
    Task<Result<>> FinishOnce(TransactionData transaction, std::optional<PassthroughData> data);
    void Report(const char* phylum, const QString& productId, const QString& requestId, const QString& family = {},
                const QString& genus = {}, std::optional<int64_t> value = 1) const;
    void ReportPaid(const char* phylum, const TransactionData& transaction, const std::optional<PassthroughData>& data,
                    std::optional<int64_t> value = 1) const;
    void ReportFinish(const char* phylum, const TransactionData& transaction,
                      const std::optional<PassthroughData>& data, const QString& family,
                      std::optional<int64_t> value = 1) const;

    const InAppPurchaseSettings& _settings;
    const std::unique_ptr<StoreBase> _store;
    InAppPurchaseServiceBase& _service;
    ServiceClientBase& _client;
    const PurchaseReports& _reports;
    TaskSource<bool> _started;
    StoreCatalog _catalog;
    PurchaseScreening _screening;
    PassthroughDataRepository _repository;

    RetryHelper _starting;
    RetryHelper _verifying;
    RetryHelper _finishing;
    DiagnosticInfo _diagnostics;

    Timer _cleaning;
    std::map<QString, Waiting> _waiting;     // by request
    int _customer = 0;                       // grows with each player who has gone
    QString _asked;                          // the request whose sheet the store has shown last, until it answers
    std::chrono::milliseconds _allToldAt{0}; // from then on the store has told all that was open
    std::map<QString, std::pair<TransactionData, std::optional<PassthroughData>>> _unproven; // after the last try
    std::map<QString, bool> _told; // by the store in this run: transactions, and whether they are on their way or done

public:
    Lifetime lifetime;
};
