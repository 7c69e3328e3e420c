#pragma once

#include "sdk/core/json/JsonValue.h"

// How a purchase at Google Play has ended, as the platform's billing tells it. Its questions have an order: pending,
// bought, cancelled, already owned, too old; whatever is none of these has failed.
struct PurchaseGoogleCallbackResponse {
    static constexpr int32_t ResultOk = -1;
    static constexpr int32_t ResultCancelled = 0;

    static constexpr int32_t BillingResponseResultUnknown = -1;
    static constexpr int32_t BillingResponseResultOk = 0;
    static constexpr int32_t BillingResponseResultUserCanceled = 1;
    static constexpr int32_t BillingResponseResultDeveloperError = 5;
    static constexpr int32_t BillingResponseResultItemAlreadyOwned = 7;

    static constexpr int32_t PurchaseStateUnknown = 0;
    static constexpr int32_t PurchaseStatePending = 2;

    bool Status = false; // never true without purchase data
    int32_t ResultCode = 0;
    int32_t ResponseCode = 0;
    QString ProductId;
    QString OrderId; // a pending purchase has none yet: the hash of its token stands here
    QString PackageName;
    QString PurchaseToken;
    QString PurchaseData; // JSON, as the store has signed it
    QString Signature;
    int32_t PurchaseState = PurchaseStateUnknown;
    int64_t PurchaseTime = 0; // in milliseconds since 1970
    int32_t ErrorCode = 0;
    QString ErrorMessage;
    bool DoNotCreateTransaction = false;
    bool OldGooglePlayVersion = false;

    static PurchaseGoogleCallbackResponse Parse(const QByteArray& answer);
    static PurchaseGoogleCallbackResponse Parse(const JsonObject& answer);

    bool IsPurchaseStatePending() const;
    bool IsPurchaseSuccess() const;
    bool IsPurchaseCancelled() const;
    bool IsPurchaseAlreadyOwned() const;
    bool IsGooglePlayTooOld() const;

    // Under this id a purchase was filed while it was pending. Empty without a token.
    QString HashOfToken() const;
    QString ISO8601_PurchaseTime() const; // in whole seconds; empty for a time that has no such form

    QString ToString() const; // for logs and error messages: without token, signature and receipt
};
