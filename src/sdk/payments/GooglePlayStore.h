#pragma once

#include "sdk/payments/InAppPurchaseSettings.h"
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
    Task<Result<>> FinishPurchase(PurchaseData purchase, bool isSubscription) override;

private:
    void OnInitialization(const JsonObject& reply) override;
    void OnGetProducts(const JsonObject& reply) override;
    void OnPurchase(const JsonObject& reply) override;
    void OnFinishPurchase(const JsonObject& reply) override;
    void OnNativeLog(const JsonObject& reply) override;
    QString GetMessageForNativeLogCode(int32_t code) const override;

    static Products Parse(const JsonObject& reply);
    TransactionData TransactionOf(const PurchaseGoogleCallbackResponse& response) const;
    QString FailureText(const PurchaseGoogleCallbackResponse& response) const;

    const InAppPurchaseSettings& _settings;
    std::unique_ptr<NativeObject> _billing;
    std::unique_ptr<TaskSource<Result<>>> _initialization;
    std::unique_ptr<TaskSource<JsonObject>> _products;
    std::map<QString, TaskSource<Result<>>> _finishing; // by token
};
