#pragma once

#include "sdk/core/json/Json.h"
#include "sdk/payments/InAppPurchaseServiceBase.h"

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
    Task<Result<CreateTransactionError>> CreateTransaction(TransactionData, std::optional<PassthroughData>) override {
        co_return Result<CreateTransactionError>::Failure(CreateTransactionError::InvalidTransaction);
    }

    std::map<QString, QByteArray> answers; // by what is asked; a failure for what is not there
    QStringList asked;

private:
    Task<Answer> Say(QString question, QString details) {
        asked += question + ' ' + details;
        const auto answer = answers.find(question);
        co_return answer == answers.end() ? Answer::Failure("refused") : Answer::Success(Json::Object(answer->second));
    }
};
