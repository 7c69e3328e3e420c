#pragma once

#include "sdk/payments/InAppPurchaseSettings.h"
#include "sdk/payments/PurchaseReports.h"
#include "sdk/payments/StoreBase.h"
#include "sdk/platform/bridge/NativeObjects.h"
#include "sdk/platform/bridge/PluginCallbackBridge.h"

// What tells the platforms' stores apart where they do the same.
struct StoreWords {
    const char* Name;   // for the log: "Amazon"
    const char* Prefix; // of its codes there: "amazon_"
    StoreProductKeySchema Product;
    bool HasAlwaysProducts = false;             // an answer without any is a mistake
    std::map<int32_t, const char*> NativeCodes; // what its platform means by them
};

// What the stores have in common that are reached through an object of their platform: it answers on seven callbacks.
class StoreCommon : public StoreBase {
public:
    StoreCommon(const StoreWords& words, const InAppPurchaseSettings& settings, PluginCallbackBridge& bridge,
                const PurchaseReports& reports)
        : _reports(reports),
          _settings(settings),
          _words(words),
          _bridge(bridge) {}

protected:
    static QString TextOf(const JsonValue& value);
    QString GetCallbacksInString(); // their ids, in the order that the platform expects; once for each store

    // What the platform answers. Whoever asks it takes the task before: what comes late answers the next question.
    Task<Result<>> InitializationAnswer();
    Task<Products> ProductsAnswer(size_t batches = 1); // cancelled if the store keeps silent
    Task<Result<>> FinishAnswer(QString id);

    virtual void OnInitialization(const JsonObject& reply);
    virtual void OnGetProducts(const JsonObject& reply);
    virtual void OnPurchase(const JsonObject& reply) = 0;
    virtual void OnRestorePurchase(const JsonObject& /*reply*/) {}
    virtual void OnFinishPurchase(const JsonObject& reply) = 0;
    virtual void OnNativeLog(const JsonObject& reply);
    virtual void OnGetUserData(const JsonObject& /*reply*/) {}

    void Tell(TransactionData transaction); // to whoever listens to `reported`
    void EndFinish(const QString& id, const Result<>& result);
    void ReportPurchaseCallback() const;

    QString CodeOf(const char* failure) const { return QString(_words.Prefix) + failure; }
    QString GetNativeLogCodeMessage(int32_t code) const; // without the platform's own words: they may hold a token

    const PurchaseReports& _reports;
    const InAppPurchaseSettings& _settings;

private:
    // The answers to one question: nothing but their number tells them apart.
    struct ProductQuery {
        size_t Batches;
        std::vector<JsonObject> Replies;
        TaskSource<std::vector<JsonObject>> End;
    };

    // Its data and its error as one object; what stands in both is taken from the data. Nothing if there is none.
    static std::optional<JsonObject> Merged(const PluginCallbackResult& result);
    void OnUnreadable(void (StoreCommon::*callback)(const JsonObject&));
    Products Parse(const std::vector<JsonObject>& replies) const;

    const StoreWords& _words;
    PluginCallbackBridge& _bridge;
    std::unique_ptr<TaskSource<Result<>>> _initialization;
    std::unique_ptr<ProductQuery> _query;
    std::map<QString, TaskSource<Result<>>> _finishing;
};
