#pragma once

#include "sdk/core/tasks/TaskLock.h"
#include "sdk/payments/InAppPurchaseSettings.h"
#include "sdk/payments/StoreCommon.h"

// Amazon's Appstore, through the billing object of the platform. A receipt id is its transaction's.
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
    Task<Result<>> FinishPurchase(PurchaseData purchase, bool isSubscription) override;
    void OnResume() override { PostInitialize(); }

private:
    void OnInitialization(const JsonObject& reply) override;
    void OnGetProducts(const JsonObject& reply) override;
    void OnPurchase(const JsonObject& reply) override;
    void OnFinishPurchase(const JsonObject& reply) override;
    QString GetMessageForNativeLogCode(int32_t code) const override;

    // The answers to one question after the other: nothing but their number tells them apart.
    struct Query {
        qsizetype Batches = 0;
        std::vector<JsonObject> Replies;
        TaskSource<std::vector<JsonObject>> End;
    };
    Task<Products> Fetch(QStringList ids);
    static Products Parse(const std::vector<JsonObject>& replies);

    const InAppPurchaseSettings& _settings;
    std::unique_ptr<NativeObject> _billing;
    std::unique_ptr<TaskSource<Result<>>> _initialization;
    TaskLock _queries;
    std::unique_ptr<Query> _query;
    std::map<QString, TaskSource<Result<>>> _finishing; // by receipt
};
