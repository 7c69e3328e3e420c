/*
 * Reads the answer of Google Play's billing to a purchase and sorts it into outcomes. Parse takes
 * the outer codes first and then the purchase itself, which is JSON inside a text of the answer.
 * The questions afterwards only compare these stored codes, so they can be asked repeatedly, but
 * more than one may say yes, which is why their order matters.
 */
#include "sdk/payments/PurchaseGoogleCallbackResponse.h"

#include "sdk/core/json/Json.h"
#include "sdk/core/logging/Log.h"

#include <QCryptographicHash>
#include <QDateTime>
#include <QVariant>

PurchaseGoogleCallbackResponse PurchaseGoogleCallbackResponse::Parse(const QByteArray& answer) {
    const JsonValue parsed = Json::Deserialize(answer);
    const auto* object = parsed.As<JsonObject>();
    // An answer that is no object gives the defaults. With ResultCode 0 and ResponseCode 0 none of
    // the questions says yes, so it counts as failed.
    return object ? Parse(*object) : PurchaseGoogleCallbackResponse();
}

PurchaseGoogleCallbackResponse PurchaseGoogleCallbackResponse::Parse(const JsonObject& answer) {
    PurchaseGoogleCallbackResponse response;
    response.Status = answer.GetBool("status");
    response.ResultCode = answer.GetInt("RESULT_CODE");
    // The default must not be 0, because 0 means success: a missing code would look like a good
    // one.
    response.ResponseCode = answer.GetInt("RESPONSE_CODE", BillingResponseResultUnknown);
    // Kept as the text that came, since a signature fits only the exact characters; writing the
    // parsed object anew could change them.
    response.PurchaseData = answer.GetString("INAPP_PURCHASE_DATA");
    response.Signature = answer.GetString("INAPP_DATA_SIGNATURE");
    response.PurchaseState = answer.GetInt("INAPP_PURCHASE_STATE");
    response.ErrorCode = answer.GetInt("errorCode");
    response.ErrorMessage = answer.GetString("errorMessage");
    response.DoNotCreateTransaction = answer.GetBool("no_transaction");
    response.OldGooglePlayVersion = answer.GetBool("OLD_GOOGLE_PLAY_VERSION");

    const JsonValue parsed = Json::Deserialize(response.PurchaseData.toUtf8());
    const auto* purchase = parsed.As<JsonObject>();
    // Without a readable purchase it cannot be a success, whatever "status" said. The codes stay,
    // as the other questions do not ask for Status: result 0 with response 1 is still recognised
    // as cancelled.
    if (!purchase) {
        response.Status = false;
        return response;
    }
    response.OrderId = purchase->GetString("orderId");
    response.PackageName = purchase->GetString("packageName");
    response.ProductId = purchase->GetString("productId");
    response.PurchaseTime = purchase->GetLong("purchaseTime");
    response.PurchaseToken = purchase->GetString("purchaseToken");
    // The token has to be read before this. If it is empty as well, the order id stays empty.
    if (response.OrderId.isEmpty()) {
        Log<PurchaseGoogleCallbackResponse>::Info("Order id is empty. Using a hash of the purchase token instead.");
        response.OrderId = response.HashOfToken();
    }
    return response;
}

// Has to be asked before IsPurchaseSuccess, which does not look at PurchaseState: with Status
// true, result -1, response 0 and state 2 both say yes.
bool PurchaseGoogleCallbackResponse::IsPurchaseStatePending() const {
    return ResultCode == ResultOk && PurchaseState == PurchaseStatePending;
}

bool PurchaseGoogleCallbackResponse::IsPurchaseSuccess() const {
    return Status && ResultCode == ResultOk && ResponseCode == BillingResponseResultOk;
}

// The buyer's cancelling may come with either result code, so the response code decides.
bool PurchaseGoogleCallbackResponse::IsPurchaseCancelled() const {
    return (ResultCode == ResultOk || ResultCode == ResultCancelled)
           && ResponseCode == BillingResponseResultUserCanceled;
}

bool PurchaseGoogleCallbackResponse::IsPurchaseAlreadyOwned() const {
    return ResultCode == ResultCancelled && ResponseCode == BillingResponseResultItemAlreadyOwned;
}

bool PurchaseGoogleCallbackResponse::IsGooglePlayTooOld() const {
    return OldGooglePlayVersion && ResultCode == ResultCancelled && ResponseCode == BillingResponseResultDeveloperError;
}

QString PurchaseGoogleCallbackResponse::HashOfToken() const {
    // Otherwise all purchases without a token would share one and the same id.
    if (PurchaseToken.isEmpty())
        return {};
    return QCryptographicHash::hash(PurchaseToken.toUtf8(), QCryptographicHash::Sha1).toHex();
}

QString PurchaseGoogleCallbackResponse::ISO8601_PurchaseTime() const {
    // Milliseconds are cut off: 1500 gives "1970-01-01T00:00:01Z".
    const QString text = QDateTime::fromMSecsSinceEpoch(PurchaseTime, Qt::UTC).toString(Qt::ISODate);
    if (text.isEmpty())
        Log<PurchaseGoogleCallbackResponse>::Error("Could not convert {0} to ISO8601 format", PurchaseTime);
    return text;
}

QString PurchaseGoogleCallbackResponse::ToString() const {
    // All values go into one call of arg, which fills the places in a single pass. With chained
    // calls, a "%5" inside a product id would be taken for a place.
    return QString("[ Status=%1, ResultCode=%2, ResponseCode=%3, ProductId=%4, PurchaseState=%5, ErrorCode=%6, "
                   "OldGooglePlayVersion=%7")
        .arg(QVariant(Status).toString(), QString::number(ResultCode), QString::number(ResponseCode), ProductId,
             QString::number(PurchaseState), QString::number(ErrorCode), QVariant(OldGooglePlayVersion).toString());
}
