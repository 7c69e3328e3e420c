#pragma once

#include "sdk/core/NamedEnum.h"

#include <QString>

#include <optional>

// What a store says of a purchase. `Unknown` is an answer that makes no sense; it may be paid all the same.
NAMED_ENUM(TransactionState, Unknown, Failed, Pending, PendingApproval, Cancelled, Warning, Completed)

NAMED_ENUM(PurchaseErrorType, None, NotInitialized = -1000, RiskScreenFailed = -3000, PrePurchaseAuthFailed = -3001,
           PurchaseAlreadyInProgress = -3100, ReceiptValidationError = -4000, PurchaseError = -5000,
           FinishRetryExceeded = -6000, GooglePlayVersionTooOld = -8000)

struct PurchaseFailure {
    static constexpr auto AlreadyOwned = "Item already owned"; // what was paid earlier is not used up yet

    PurchaseErrorType Error = PurchaseErrorType::None;
    QString Message; // goes into logs and telemetry: no receipt, no token
};

// The store's proof of a purchase. Nothing of it but the transaction's id may be logged.
struct PurchaseData {
    QString TransactionId;
    QString FormerId; // under which it was filed before it was paid
    QString ReceiptData;
    QString Date;     // in UTC, as 2023-11-14T22:13:20Z
    int64_t Time = 0; // the same in milliseconds since 1970
    QString Signature;
    QString PurchaseToken;
    QString UserId;         // at the store
    bool IsSandbox = false; // nobody was charged
    QString DelayedUntil;   // a simulated purchase is not confirmed before
};

struct TransactionData {
    QString ProductId; // empty if the store did not say it
    TransactionState State = TransactionState::Unknown;
    PurchaseFailure Failure;
    std::optional<PurchaseData> Purchase;
    bool IsFromElsewhere = false; // nobody has asked for it on this device
};
