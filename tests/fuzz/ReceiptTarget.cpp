#include "fuzz/FuzzTarget.h"
#include "sdk/payments/PurchaseGoogleCallbackResponse.h"

FUZZ_TARGET(
    Receipt,
    R"({"status":true,"RESULT_CODE":-1,"RESPONSE_CODE":0,"INAPP_PURCHASE_DATA":"{\"purchaseToken\":\"s3cret\",\"purchaseTime\":9223372036854775807}"})",
    R"({"status":true,"RESULT_CODE":-1,"RESPONSE_CODE":0,"INAPP_PURCHASE_DATA":"{}","INAPP_PURCHASE_STATE":2})") {
    const auto receipt = PurchaseGoogleCallbackResponse::Parse(input);
    if (receipt.Status && receipt.PurchaseData.isEmpty())
        qFatal("Nothing was bought");
    receipt.HashOfToken();
    receipt.ISO8601_PurchaseTime();
    if (receipt.PurchaseToken.size() > 5 && receipt.ToString().contains(receipt.PurchaseToken))
        qFatal("The log tells a secret");
}
