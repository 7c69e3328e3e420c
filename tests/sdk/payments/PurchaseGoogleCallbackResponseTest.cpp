#include "sdk/payments/PurchaseGoogleCallbackResponse.h"
#include "sdk/core/json/Json.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

using Response = PurchaseGoogleCallbackResponse;

JsonObject Bought(const JsonObject& purchase) {
    return {{"status", true},
            {"RESULT_CODE", -1},
            {"RESPONSE_CODE", 0},
            {"INAPP_PURCHASE_DATA", QString::fromUtf8(Json::Serialize(purchase))},
            {"INAPP_DATA_SIGNATURE", "signed"},
            {"INAPP_PURCHASE_STATE", 1}};
}

// The first question that is answered with yes, in the order in which they are asked.
std::string Outcome(const Response& response) {
    return response.IsPurchaseStatePending()   ? "pending"
           : response.IsPurchaseSuccess()      ? "bought"
           : response.IsPurchaseCancelled()    ? "cancelled"
           : response.IsPurchaseAlreadyOwned() ? "owned"
           : response.IsGooglePlayTooOld()     ? "too old"
                                               : "failed";
}

TEST(PurchaseGoogleCallbackResponseTest, TellsHowAPurchaseHasEnded) {
    const struct {
        const char* answer;
        const char* outcome;
    } cases[] = {
        {R"({"status":true,"RESULT_CODE":-1,"RESPONSE_CODE":0,"INAPP_PURCHASE_DATA":"{}"})", "bought"},
        {R"({"status":true,"RESULT_CODE":-1,"RESPONSE_CODE":0,"INAPP_PURCHASE_DATA":"{}","INAPP_PURCHASE_STATE":2})",
         "pending"},
        {R"({"status":true,"RESULT_CODE":-1,"RESPONSE_CODE":0,"INAPP_PURCHASE_DATA":"[1]"})", "failed"},
        {R"({"status":true,"RESULT_CODE":-1,"RESPONSE_CODE":0})", "failed"},
        {R"({"status":true,"RESULT_CODE":-1,"INAPP_PURCHASE_DATA":"{}"})", "failed"}, // no code is not "all is well"
        {R"({"RESULT_CODE":0,"RESPONSE_CODE":1})", "cancelled"},
        {R"({"RESULT_CODE":-1,"RESPONSE_CODE":1})", "cancelled"},
        {R"({"RESPONSE_CODE":7})", "owned"},
        {R"({"RESPONSE_CODE":5,"OLD_GOOGLE_PLAY_VERSION":true})", "too old"},
        {R"({"RESPONSE_CODE":5})", "failed"},
        {R"(["status"])", "failed"},
        {"", "failed"},
    };
    for (const auto& [answer, outcome] : cases)
        EXPECT_EQ(Outcome(Response::Parse(QByteArray(answer))), outcome) << answer;
}

TEST(PurchaseGoogleCallbackResponseTest, IsFiledUnderItsTokenUntilThereIsAnOrder) {
    const auto pending = Response::Parse(Bought({{"productId", "chips_1"}, {"purchaseToken", "abc"}}));
    EXPECT_EQ(pending.OrderId, "a9993e364706816aba3e25717850c26c9cd0d89d");

    const auto paid = Response::Parse(Bought({{"orderId", "GPA.1"}, {"purchaseToken", "abc"}}));
    EXPECT_EQ(paid.OrderId, "GPA.1");
    EXPECT_EQ(paid.HashOfToken(), pending.OrderId);

    EXPECT_EQ(Response::Parse(Bought({{"productId", "chips_1"}})).OrderId, "");
}

TEST(PurchaseGoogleCallbackResponseTest, TellsItsTimeInWholeSeconds) {
    EXPECT_EQ(Response::Parse(Bought({{"purchaseTime", int64_t(1'700'000'000'999)}})).ISO8601_PurchaseTime(),
              "2023-11-14T22:13:20Z");
    EXPECT_EQ(Response::Parse(Bought({{"purchaseTime", INT64_MAX}})).ISO8601_PurchaseTime(), "");
    EXPECT_TRUE(TakeLog().join('\n').contains("to ISO8601 format"));
}

TEST(PurchaseGoogleCallbackResponseTest, KeepsSecretsOutOfLogs) {
    JsonObject answer = Bought({{"orderId", "GPA.1"}, {"productId", "chips_1"}, {"purchaseToken", "abc"}});
    answer["RESPONSE_CODE"] = 3;
    answer["errorMessage"] = "refused: abc";
    const QString text = Response::Parse(answer).ToString();
    EXPECT_TRUE(text.contains("ResponseCode=3")) << text.toStdString();
    EXPECT_TRUE(text.contains("chips_1")) << text.toStdString();
    for (const char* secret : {"abc", "signed", "GPA.1"})
        EXPECT_FALSE(text.contains(secret)) << text.toStdString();
}

} // namespace
