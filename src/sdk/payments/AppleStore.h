#pragma once

#include "sdk/payments/StoreCommon.h"

// The native side of Apple's store. Only a device of Apple's has one: everywhere else its operations are empty.
class AppleStoreAdapter {
public:
    AppleStoreAdapter() = default;
    AppleStoreAdapter(const AppleStoreAdapter&) = delete;
    AppleStoreAdapter& operator=(const AppleStoreAdapter&) = delete;
    virtual ~AppleStoreAdapter() = default;

    virtual bool IsThere() const { return false; }
    virtual void Initialize(const QString& /*callbackObjectName*/, const QString& /*callbacks*/) {}
    virtual void PostInitialize() {}
    virtual void GetProducts(const QString& /*productIds*/) {} // with commas between
    virtual void Purchase(const QString& /*productId*/, const QString& /*requestId*/) {}
    virtual void RefreshReceipt(bool /*isUserInitiated*/) {}
    virtual void FinishPurchase(const QString& /*transactionIdentifier*/) {}
    virtual QString GetInflightPurchases() { return {}; }
    virtual void UnregisterCallbacks() {}
    virtual QString GetCountryOfPurchase() { return {}; }
};

// Apple's store on the phone or on the desktop. Its own queue knows best what is being bought.
class AppleStore : public StoreCommon {
public:
    AppleStore(const InAppPurchaseSettings& settings, PluginCallbackBridge& bridge,
               std::unique_ptr<AppleStoreAdapter> adapter, const PurchaseReports& reports);
    ~AppleStore() override { _adapter->UnregisterCallbacks(); }

    bool IsThere() const override { return _adapter->IsThere(); }
    Task<Result<>> Initialize() override; // the store answers nothing
    void PostInitialize() override { _adapter->PostInitialize(); }
    Task<Products> FetchStoreProducts(QStringList ids) override;
    void Purchase(const PurchaseRequest& request) override;
    Task<Result<>> FinishPurchase(PurchaseData purchase, PurchasableItem item) override; // nobody awaits its answer
    std::optional<QStringList> InflightPurchases() override;
    bool RestorePurchases() override;
    Task<Result<QString, QString>> GetCountryOfPurchase() override;

private:
    void OnPurchase(const JsonObject& reply) override;
    void OnRestorePurchase(const JsonObject& reply) override;
    void OnFinishPurchase(const JsonObject& reply) override;

    TransactionData FailureOf(const JsonObject& reply) const;

    const std::unique_ptr<AppleStoreAdapter> _adapter;
};
