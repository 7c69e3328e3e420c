#include "sdk/payments/AmazonStore.h"
#include "sdk/core/json/Json.h"
#include "support/Frames.h"
#include "support/TrackRecorder.h"

#include <gtest/gtest.h>

namespace {

class AmazonStoreTest : public testing::Test {
protected:
    struct Object : NativeObject {
        explicit Object(QStringList& calls) : calls(calls) {}
        void Call(const QString& method, const QStringList& arguments) override {
            calls += method + ' ' + arguments.join(' ');
        }
        QStringList& calls;
    };

    AmazonStoreTest() {
        ids = calls.front().section(' ', 1).split('|');
        store.reported.Subscribe(store.lifetime, [this](const TransactionData& each) { transactions.push_back(each); });
    }
    ~AmazonStoreTest() override { store.lifetime.End(); }

    enum Callback { Initialization, GetProducts, Purchase, Restore, Finish };
    void Reply(Callback callback, const QString& data) {
        bridge.InvokeCallback(Json::Serialize(JsonObject{{"callbackId", ids.value(callback)}, {"data", data}}));
    }

    FrameClock clock;
    PluginCallbackBridge bridge;
    TrackRecorder telemetry;
    const PurchaseReports reports{telemetry};
    const InAppPurchaseSettings settings;
    QStringList calls;
    QStringList ids;
    AmazonStore store{settings, bridge,
                      [this](const QString&, const QStringList&) { return std::make_unique<Object>(calls); }, reports};
    std::vector<TransactionData> transactions;
};

TEST_F(AmazonStoreTest, AsksForAHundredProductsAtATime) {
    QStringList products;
    for (int i = 0; i < 250; ++i)
        products += "p" + QString::number(i);
    const auto first = store.FetchStoreProducts(products);
    const auto second = store.FetchStoreProducts({"p0"});
    EXPECT_EQ(calls.filter("getItemSkus").size(), 3) << "the second question waits for the first";
    const QString answer =
        R"({"status":true,"products":[{"product_id":"%1","title":"t","description":"d","price":"1"}]})";
    for (const char* id : {"p0", "p0", "p249"})
        Reply(GetProducts, answer.arg(id));
    EXPECT_EQ(ResultOf(first).Value().size(), 2);
    EXPECT_EQ(calls.filter("getItemSkus").size(), 4);
    Play(settings.StoreFetchProductsTimeout + 50ms);
    EXPECT_TRUE(second.IsCancelled());
    const auto third = store.FetchStoreProducts({"p0"});
    Reply(GetProducts, answer.arg("p0"));
    EXPECT_TRUE(ResultOf(third).IsSuccessful()) << "one that got no answer has made room";
    Reply(GetProducts, answer.arg("p0"));
    EXPECT_TRUE(TakeLog().join('\n').contains("Too many batches"));
}

TEST_F(AmazonStoreTest, EachAnswerToAPurchaseMeansSomething) {
    const struct {
        const char* answer;
        TransactionState state;
    } cases[] = {
        {R"({"status":true,"product_id":"p","receipt_id":"r","purchase_date":"2023-11-14T22:13:20Z"})",
         TransactionState::Completed},
        {R"({"status":false,"errorCode":0})", TransactionState::Cancelled},
        {R"({"status":false,"errorCode":10000})", TransactionState::Cancelled},
        {R"({"status":false,"errorCode":10008})", TransactionState::Failed},
    };
    for (const auto& [answer, state] : cases) {
        Reply(Purchase, answer);
        EXPECT_EQ(NameOf(transactions.back().State), NameOf(state)) << answer;
    }
    EXPECT_TRUE(transactions.back().Failure.Message.contains("Amazon native purchase response failed"));
    const auto finished = store.FinishPurchase(*transactions.front().Purchase, false);
    EXPECT_EQ(calls.back(), R"(consume {"receipt_id":"r","fulfillment_result":"FULFILLED"})");
    Reply(Finish, R"({"status":true,"receipt_id":"r"})");
    EXPECT_TRUE(ResultOf(finished).IsSuccessful());
}

} // namespace
