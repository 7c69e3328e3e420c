#include "sdk/payments/GooglePlayStore.h"
#include "sdk/payments/PlatformStore.h"

namespace {

class GooglePlayStoreTest : public PlatformStore {
protected:
    GooglePlayStoreTest() { Listen(store); }
    ~GooglePlayStoreTest() override { store.lifetime.End(); }

    static PurchaseRequest Request() {
        CatalogProduct product;
        product.ProductCode = product.ProductId = "chips_1";
        return {PurchasableItem(product, {}), {}, "r1"};
    }

    const InAppPurchaseSettings settings{.GooglePublicKey = "public"};
    GooglePlayStore store{settings, bridge,
                          [this](const QString&, const QStringList& arguments) {
                              EXPECT_EQ(arguments.mid(0, 2), QStringList({"PluginCallbackBridge", "public"}));
                              ids = arguments.value(2).split('|');
                              return std::make_unique<Object>(calls);
                          },
                          reports};
};

TEST_F(GooglePlayStoreTest, StartsAndSaysWhyNot) {
    EXPECT_EQ(ids.size(), 7);
    const Task<Result<>> start = store.Initialize();
    Reply(Initialization, R"({"status":false})", R"({"errorCode":3,"errorMessage":"token abc"})");
    EXPECT_EQ(ResultOf(start).Info().Message(), "Billing unavailable ResponseCode=3") << "and nothing that it adds";
    const Task<Result<>> silent = store.Initialize();
    Play(settings.StoreInitTimeout + 50ms);
    EXPECT_FALSE(ResultOf(silent).IsSuccessful());
    const Task<Result<>> second = store.Initialize();
    Reply(Initialization, R"({"status":true})");
    EXPECT_TRUE(ResultOf(second).IsSuccessful());
    EXPECT_TRUE(TakeLog().join('\n').contains("timeout occurred"));
}

TEST_F(GooglePlayStoreTest, TellsItsPrices) {
    const auto products = store.FetchStoreProducts({"chips_1", "chips_2"});
    EXPECT_EQ(calls.back(), R"(getProductDetailsAsync ["chips_1","chips_2"])");
    Reply(GetProducts, R"({"status":true,"products":[7,{"productId":"chips_2","title":"t","price":"1"},
        {"productId":"chips_3","title":"","description":"","price":"1"},
        {"productId":"chips_4","title":"t","description":"d"},{"title":"t","description":"d","price":"1"},
        {"productId":"chips_1","title":"t","description":"d","price":"0,99","price_currency_code":"TRY",
         "price_amount_micros":"990000"}]})");
    ASSERT_EQ(ResultOf(products).Value().size(), 2) << "also without a word about it";
    EXPECT_EQ(ResultOf(products).Value().back(), (StoreProduct{"chips_1", "t", "d", "0,99", "TRY", 0.99}));
    EXPECT_TRUE(TakeLog().join('\n').contains("Description is invalid"));
    EXPECT_EQ(ResultOf(store.FetchStoreProducts({})).Error(), FetchStoreProductsError::EmptyResponse);
    const auto silent = store.FetchStoreProducts({"chips_1"});
    Play(settings.StoreFetchProductsTimeout + 50ms);
    EXPECT_TRUE(silent.IsCancelled());
    TakeLog();
}

TEST_F(GooglePlayStoreTest, EachAnswerToAPurchaseMeansSomething) {
    const struct {
        const char* answer;
        TransactionState state;
        const char* message;
    } cases[] = {
        {R"({"status":true,"RESULT_CODE":-1,"RESPONSE_CODE":0,
             "INAPP_PURCHASE_DATA":"{\"productId\":\"chips_1\",\"orderId\":\"o\",\"purchaseToken\":\"t\"}"})",
         TransactionState::Completed, ""},
        {R"({"status":true,"RESULT_CODE":-1,"RESPONSE_CODE":0,"INAPP_PURCHASE_STATE":2,
             "INAPP_PURCHASE_DATA":"{\"productId\":\"chips_1\",\"purchaseToken\":\"t\"}"})",
         TransactionState::PendingApproval, ""},
        // Receipts for nothing.
        {R"({"status":true,"RESULT_CODE":-1,"RESPONSE_CODE":0})", TransactionState::Failed, "NativeError"},
        {R"({"status":true,"RESULT_CODE":-1,"RESPONSE_CODE":0,"INAPP_PURCHASE_DATA":"{}"})", TransactionState::Failed,
         "NativeError"},
        {R"({"RESULT_CODE":0,"RESPONSE_CODE":1})", TransactionState::Cancelled, ""},
        {R"({"RESULT_CODE":0,"RESPONSE_CODE":7})", TransactionState::Failed, "Item already owned"},
        {R"({"RESULT_CODE":0,"RESPONSE_CODE":3})", TransactionState::Failed, "ResponseCode=3"},
        {R"({"RESULT_CODE":0,"RESPONSE_CODE":5,"OLD_GOOGLE_PLAY_VERSION":true})", TransactionState::Failed, "too low"},
        {R"({"RESULT_CODE":9,"RESPONSE_CODE":3})", TransactionState::Failed, "ResultCode=9"},
        {"no JSON", TransactionState::Unknown, ""},
    };
    store.Purchase(Request());
    EXPECT_EQ(calls.back(), R"(purchase {"product_id":"chips_1","request_id":"r1"} inapp )");
    for (const auto& [answer, state, message] : cases) {
        transactions.clear();
        Reply(Purchase, answer);
        ASSERT_EQ(transactions.size(), 1) << answer;
        EXPECT_EQ(NameOf(transactions.front().State), NameOf(state)) << answer;
        EXPECT_TRUE(transactions.front().Failure.Message.contains(message))
            << answer << transactions.front().Failure.Message.toStdString();
        const bool isPaid = state == TransactionState::Completed || state == TransactionState::PendingApproval;
        EXPECT_EQ(transactions.front().Purchase.has_value(), isPaid) << answer;
        EXPECT_EQ(transactions.front().Failure.Error == PurchaseErrorType::GooglePlayVersionTooOld,
                  QLatin1String(message) == "too low")
            << answer;
    }
    EXPECT_EQ(calls.back(), "getPurchases ") << "what is owned already is told again";
    TakeLog();
}

TEST_F(GooglePlayStoreTest, RestoresEachReceiptWithItsSignature) {
    EXPECT_TRUE(store.RestorePurchases());
    EXPECT_EQ(calls.back(), "reclaim ");
    for (const char* answer : {R"({"status":true,"receipts":{"signed":"receipt"}})", R"({"status":false})", "no JSON"})
        Reply(Restore, answer);
    ASSERT_EQ(receipts.size(), 3) << "each answer ends the wait";
    EXPECT_EQ(receipts[0].Pairs,
              std::vector({JsonObject{{"receipt_data", "receipt"}, {"receipt_signature", "signed"}}}));
    EXPECT_TRUE(receipts[0].HasSucceeded && !receipts[1].HasSucceeded && !receipts[2].HasSucceeded);
    TakeLog();
}

TEST_F(GooglePlayStoreTest, ConsumesByToken) {
    PurchasableItem subscription;
    subscription.Subscription = true;
    const auto first = store.FinishPurchase({.PurchaseToken = "a"}, {});
    const auto second = store.FinishPurchase({.PurchaseToken = "b"}, subscription);
    EXPECT_EQ(calls.back(), R"(consumeAsync {"token":"b","itemType":"subs"})");
    Reply(Finish, R"({"status":false,"token":"b","errorCode":"8"})");
    EXPECT_FALSE(first.HasEnded());
    Reply(Finish, R"({"status":true,"token":"a"})");
    EXPECT_TRUE(ResultOf(first).IsSuccessful());
    EXPECT_FALSE(ResultOf(second).IsSuccessful());
    EXPECT_TRUE(ResultOf(store.FinishPurchase({}, {})).IsSuccessful()) << "a promotion has no token";
    PurchasableItem kept;
    kept.Type = "durable";
    EXPECT_TRUE(ResultOf(store.FinishPurchase({.PurchaseToken = "c"}, kept)).IsSuccessful()) << "it is never used up";
    Reply(NativeLog, R"({"logCode":10012,"logLevel":1})");
    const JsonObject change = telemetry.Of("count.iap_native_plugin_android").back();
    EXPECT_EQ(change.GetString("class"), "Reconnected");
    EXPECT_EQ(change.GetString("counter"), "inAppPurchase");
    EXPECT_EQ(change.GetString("milestone"), reports.SessionId);
}

} // namespace
