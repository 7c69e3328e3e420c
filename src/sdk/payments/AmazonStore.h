#pragma once

#include "sdk/core/tasks/TaskLock.h"
#include "sdk/payments/StoreCommon.h"

// Amazon's Appstore, through the billing object of the platform. A receipt's id is that of the transaction. Nothing has
// to be restored here: the store tells at each start what the player owns.
class AmazonStore : public StoreCommon {
public:
    static constexpr auto BillingClass = "AmazonBilling";
    static constexpr qsizetype MaxSkuRequest = 100; // products in one question

    AmazonStore(const InAppPurchaseSettings& settings, PluginCallbackBridge& bridge, const NativeObjects& objects,
                const PurchaseReports& reports);
    ~AmazonStore() override;

    bool IsThere() const override { return _billing != nullptr; }
    Task<Result<>> Initialize() override;
    void PostInitialize() override;
    Task<Products> FetchStoreProducts(QStringList ids) override;
    void Purchase(const PurchaseRequest& request) override;
    Task<Result<>> FinishPurchase(PurchaseData purchase, PurchasableItem item) override;
    void OnResume() override { PostInitialize(); }
    Task<Result<QString, QString>> GetCountryOfPurchase() override;

private:
    void OnInitialization(const JsonObject& reply) override;
    void OnPurchase(const JsonObject& reply) override;
    void OnFinishPurchase(const JsonObject& reply) override;
    void OnGetUserData(const JsonObject& reply) override;

    Task<Products> Fetch(QStringList ids);

    std::unique_ptr<NativeObject> _billing;
    bool _isSandbox = false; // the store sells for nothing, to testers
    TaskLock _queries;
    std::unique_ptr<TaskSource<Result<QString, QString>>> _userData; // while it is asked for
};
