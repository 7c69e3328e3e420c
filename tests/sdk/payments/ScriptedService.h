#pragma once

#include "sdk/core/json/Json.h"
#include "sdk/payments/CatalogService.h"
#include "sdk/payments/InAppPurchaseServiceBase.h"

#include <deque>
#include <map>

// A payments service that says what a test tells it to, and remembers what it was asked.
struct ScriptedService : InAppPurchaseServiceBase {
    ~ScriptedService() override { lifetime.End(); }

    Task<Answer> FetchProducts(QStringList ids) override { return Say("products", ids.join(',')); }
    Task<Answer> FetchTransactionHistory(int32_t page, int32_t perPage) override {
        return Say("history", QString("%1 %2").arg(page).arg(perPage));
    }
    Task<Answer> Reclaim(QString receipt, std::vector<JsonObject> pairs) override {
        return Say("reclaim", receipt + QString::number(pairs.size()));
    }
    Task<Answer> GetSubscriptionIntroductoryPricingStatus() override { return Say("eligibility", ""); }
    Task<Answer> GetUserSubscriptions(bool isActive) override { return Say("subscriptions", isActive ? "active" : ""); }
    Task<Answer> GetCountryOfPurchase(QString currency, QString country) override {
        return Say("country", currency + ' ' + country);
    }
    Task<Answer> InitializePurchase(PurchaseRequest) override {
        if (isExamining)
            co_await examined.GetTask();
        co_return Answer::Success({{"screen_result", JsonObject{{"success", true}}}, {"product_url", "https://shop"}});
    }
    Task<CreateTransactionResult> CreateTransaction(TransactionData, std::optional<PassthroughData>) override {
        const auto next = proofs.front();
        if (proofs.size() > 1)
            proofs.pop_front();
        if (!next)
            throw std::runtime_error("no way");
        co_return *next;
    }
    Task<Answer> FailedTransaction(TransactionData transaction, std::optional<PassthroughData>) override {
        return Say("failed",
                   transaction.ProductId + ' ' + NameOf(transaction.State) + ' ' + NameOf(transaction.Failure.Error));
    }

    // What is sold today. Of an empty list it says that it is none.
    Task<FetchCatalogProductsResult> Sell(std::vector<CatalogProduct> products) {
        using Answer = FetchCatalogProductsResult;
        co_return products.empty() ? Answer::Failure(FetchCatalogProductsError::EmptyResponse)
                                   : Answer::Success({products, {}});
    }

    std::map<QString, QByteArray> answers; // by what is asked; a failure for what is not there
    std::deque<std::optional<CreateTransactionResult>> proofs{CreateTransactionResult::Success({})}; // the last stays
    QStringList asked;
    bool isExamining = false; // a wish, until `examined` is set
    TaskSource<void> examined;

private:
    Task<Answer> Say(QString question, QString details) {
        asked += question + ' ' + details;
        const auto answer = answers.find(question);
        co_return answer == answers.end() ? Answer::Failure("refused") : Answer::Success(Json::Object(answer->second));
    }
};
