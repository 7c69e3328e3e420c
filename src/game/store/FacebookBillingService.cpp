#include "game/store/FacebookBillingService.h"

#include "game/foundation/Logger.h"
#include "game/foundation/web/StoreCalls.h"
#include "game/foundation/web/WebService.h"
#include "game/player/CurrentUser.h"

#include <QRandomGenerator>

namespace {

constexpr auto cancelledByPlayer = "1383010";

int GenerateRequestId() { return QRandomGenerator::global()->bounded(1'000'000, 10'000'000); }

} // namespace

Task<FacebookBillingResult> FacebookBillingService::PurchaseItem(ProductItem item) {
    const QString requestId = QString("%1_%2_%3").arg(_user.UserId, item.id).arg(GenerateRequestId());
    FacebookBillingResult result = co_await FacebookPayAsync(item.url, requestId);
    result.ProductId = item.id;
    result.Category = item.type;
    if (result.BillingStatus != BillingStatus::Ok)
        co_return result;
    co_await Delay(1s); // so that the web service has heard of it, too
    const auto answer = co_await _web.Ask<FacebookPurchaseVerificationResponse>(
        WebCalls::FacebookPurchase,
        {{"signed_request", result.SignedRequest}, {"payment_id", result.PaymentId}, {"status", result.Status}});
    const bool isVerified = answer && answer->Success();
    Logger::Info(QString("[FacebookBillingService] Verification %1").arg(isVerified ? "Success" : "Error"));
    if (!isVerified)
        result.BillingStatus = BillingStatus::VerificationError;
    co_return result;
}

Task<FacebookBillingResult> FacebookBillingService::FacebookPayAsync(QString productUrl, QString requestId) {
    if (!_pay)
        co_return FacebookBillingResult();
    const JsonValue answer = co_await _pay(productUrl, requestId);
    co_return ResultOf(answer.To<JsonObject>().value_or(JsonObject()), requestId);
}

FacebookBillingResult FacebookBillingService::ResultOf(const JsonObject& answer, const QString& requestId) {
    FacebookBillingResult result;
    if (answer.Contains("error_code")) {
        result.ErrorCode = answer.GetString("error_code");
        result.RequestId = requestId;
        result.BillingStatus =
            result.ErrorCode == cancelledByPlayer ? BillingStatus::Cancel : BillingStatus::FacebookPaymentError;
        Logger::Info(QString("[FacebookBillingService] %1 -> %2")
                         .arg(result.ErrorCode, answer.GetString("error_message", "No Error Message")));
    } else if (answer.GetBool("cancelled")) {
        result.RequestId = requestId;
        result.BillingStatus = BillingStatus::Cancel;
        Logger::Info("[FacebookBillingService] User Cancelled");
    } else if (answer.GetString("status") == "completed") {
        result.PaymentId = answer.GetString("payment_id");
        result.RequestId = answer.GetString("request_id");
        result.SignedRequest = answer.GetString("signed_request");
        result.Status = answer.GetString("status");
        result.BillingStatus = BillingStatus::Ok;
    }
    return result;
}
