#pragma once

#include "sdk/payments/PurchaseReports.h"
#include "sdk/payments/StoreBase.h"
#include "sdk/platform/bridge/NativeObjects.h"
#include "sdk/platform/bridge/PluginCallbackBridge.h"

// What the stores have in common that are reached through an object of their platform: it answers on seven callbacks.
class StoreCommon : public StoreBase {
public:
    StoreCommon(PluginCallbackBridge& bridge, const PurchaseReports& reports) : _reports(reports), _bridge(bridge) {}

protected:
    static QString TextOf(const JsonValue& value);
    QString GetCallbacksInString(); // their ids, in the order that the platform expects; once for each store

    virtual void OnInitialization(const JsonObject& reply) = 0;
    virtual void OnGetProducts(const JsonObject& reply) = 0;
    virtual void OnPurchase(const JsonObject& reply) = 0;
    virtual void OnRestorePurchase(const JsonObject& /*reply*/) {}
    virtual void OnFinishPurchase(const JsonObject& reply) = 0;
    virtual void OnNativeLog(const JsonObject& reply);
    virtual void OnGetUserData(const JsonObject& /*reply*/) {}

    virtual QString GetMessageForNativeLogCode(int32_t code) const = 0;
    QString GetNativeLogCodeMessage(int32_t code) const; // without the platform's own words: they may hold a token

    const PurchaseReports& _reports;

private:
    // Its data and its error as one object; what stands in both is taken from the data. Nothing if there is none.
    static std::optional<JsonObject> Merged(const PluginCallbackResult& result);

    PluginCallbackBridge& _bridge;
};
