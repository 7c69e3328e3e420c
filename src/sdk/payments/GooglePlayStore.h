#pragma once

#include "sdk/payments/PurchaseGoogleCallbackResponse.h"
#include "sdk/payments/StoreCommon.h"

// Google Play, through the billing object of the platform.
class GooglePlayStore : public StoreCommon {
public:
    static constexpr auto BillingClass = "GooglePlayBilling";

    GooglePlayStore(const InAppPurchaseSettings& settings, PluginCallbackBridge& bridge, const NativeObjects& objects,
                    const PurchaseReports& reports);
    ~GooglePlayStore() override;

    bool IsThere() const override { return _billing != nullptr; }
    Task<Result<>> Initialize() override;
    void PostInitialize() override { _billing->Call("getPurchases"); }
    Task<Products> FetchStoreProducts(QStringList ids) override;
    void Purchase(const PurchaseRequest& request) override;
    Task<Result<>> FinishPurchase(PurchaseData purchase, PurchasableItem item) override;
    bool RestorePurchases() override;

private:
    void OnPurchase(const JsonObject& reply) override;
    void OnRestorePurchase(const JsonObject& reply) override;
    void OnFinishPurchase(const JsonObject& reply) override;
    void OnNativeLog(const JsonObject& reply) override;

    TransactionData TransactionOf(const PurchaseGoogleCallbackResponse& response) const;
    QString FailureText(const PurchaseGoogleCallbackResponse& response) const;

    std::unique_ptr<NativeObject> _billing;
};
