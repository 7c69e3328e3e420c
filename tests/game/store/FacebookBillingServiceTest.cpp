#include "game/store/FacebookBillingService.h"
#include "game/foundation/ServerSettings.h"
#include "game/foundation/web/WebService.h"
#include "game/player/CurrentUser.h"
#include "sdk/core/json/Json.h"
#include "sdk/platform/http/WebClient.h"
#include "support/Frames.h"
#include "support/RawServer.h"

#include <QRegularExpression>
#include <gtest/gtest.h>

namespace {

// The pages of the social network around the game.
struct Canvas {
    Task<JsonValue> Pay(QString productUrl, QString requestId) {
        asked = productUrl;
        request = requestId;
        co_return Json::Deserialize(answer);
    }

    QByteArray answer;
    QString asked;
    QString request;
    Lifetime lifetime;
};

} // namespace

TEST(FacebookBillingServiceTest, EachPurchaseEndsOnce) {
    FrameClock clock;
    QByteArray verification;
    RawServer server([&](const QByteArray&) { return HttpAnswer(200, verification); });
    const ServerSettings servers{.WebUrls = {{Environment::Production, server.Url("")}}};
    WebClient client;
    WebService web(client, servers);
    CurrentUser user;
    user.UserId = "7";
    Canvas canvas;
    FacebookBillingService billing(
        web, user, [&](const QString& url, const QString& request) { return canvas.Pay(url, request); });
    const ProductItem item{.id = "gold", .url = "https://shop/gold"};

    constexpr auto completed = R"({"status":"completed","payment_id":1,"request_id":"r","signed_request":"s"})";
    const struct {
        const char* answer;
        const char* verification;
        BillingStatus status;
        const char* request; // by which support finds it: the network's, or else the game's own
    } cases[] = {{completed, R"({"status":1})", BillingStatus::Ok, "r"},
                 {completed, R"({"status":0})", BillingStatus::VerificationError, "r"},
                 {completed, "", BillingStatus::VerificationError, "r"},
                 {R"({"error_code":1383010})", "", BillingStatus::Cancel, "own"},
                 {R"({"error_code":5,"status":"completed"})", "", BillingStatus::FacebookPaymentError, "own"},
                 {R"({"cancelled":"true"})", "", BillingStatus::Cancel, "own"},
                 {R"({"status":"initiated"})", "", BillingStatus::TransactionError, ""},
                 {"[]", "", BillingStatus::TransactionError, ""}};
    for (const auto& each : cases) {
        canvas.answer = each.answer;
        verification = each.verification;
        const auto purchase = billing.PurchaseItem(item);
        Play(1200ms);
        ASSERT_TRUE(purchase.HasEnded()) << each.answer;
        const FacebookBillingResult result = ResultOf(purchase);
        EXPECT_EQ(NameOf(result.BillingStatus), NameOf(each.status)) << each.answer;
        EXPECT_EQ(result.RequestId, QString(each.request).replace("own", canvas.request)) << each.answer;
        EXPECT_EQ(result.ProductId, "gold");
    }
    EXPECT_EQ(canvas.asked, item.url);
    EXPECT_TRUE(QRegularExpression("^7_gold_[0-9]{7}$").match(canvas.request).hasMatch());
    EXPECT_TRUE(server.requests.front().endsWith("signed_request=s&payment_id=1&status=completed"));
    EXPECT_EQ(server.requests.size(), 3) << "only what was paid is verified";
    FacebookBillingService elsewhere(web, user);
    EXPECT_EQ(ResultOf(elsewhere.PurchaseItem(item)).BillingStatus, BillingStatus::TransactionError);
    TakeLog();
}
