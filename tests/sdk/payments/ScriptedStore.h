#pragma once

#include "sdk/payments/StoreBase.h"

// A store that says what a test tells it to.
struct ScriptedStore : StoreBase {
    ~ScriptedStore() override { lifetime.End(); }

    bool IsThere() const override { return isThere; }
    Task<Result<>> Initialize() override { co_return Result<>::Success(); }
    void PostInitialize() override {}
    Task<Products> FetchStoreProducts(QStringList) override { co_return products; }
    void Purchase(const PurchaseRequest& request) override { asked = request; }
    Task<Result<>> FinishPurchase(PurchaseData, PurchasableItem) override {
        co_return std::exchange(finish, Result<>::Success());
    }
    std::optional<QStringList> InflightPurchases() override { return inflight; }
    bool RestorePurchases() override { return canRestore; }
    Task<Result<QString, QString>> GetCountryOfPurchase() override {
        if (isSilent)
            co_await never.GetTask();
        co_return Result<QString, QString>::Success(country);
    }

    bool isThere = true;
    Products products = Products::Success({StoreProduct{"gold", "n", "d", "1", "TRY", 1}});
    Result<> finish = Result<>::Success(); // of the next one only
    std::optional<QStringList> inflight;
    bool canRestore = true;
    QString country;
    bool isSilent = false; // about the country
    TaskSource<void> never;
    PurchaseRequest asked;
};
