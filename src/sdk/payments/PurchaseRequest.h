#pragma once

#include "sdk/core/threading/TimeUtil.h"
#include "sdk/payments/AdditionalPurchaseParams.h"
#include "sdk/payments/PurchasableItem.h"

#include <QUuid>

// A player wants to buy something. The metadata comes back with the goods, also after a restart.
struct PurchaseRequest {
    static constexpr int ExpirationInDays = 30;

    ::PurchasableItem PurchasableItem;
    JsonObject Metadata;
    QString RequestId = QUuid::createUuid().toString(QUuid::WithoutBraces);
    QDateTime StartTime = TimeUtil::CurrentDateTime();
    QString ProductUrl; // of a web store; it comes from the service that screens the purchase
    AdditionalPurchaseParams Additional;

    static bool HasExpired(const QDateTime& startTime) {
        return startTime.addDays(ExpirationInDays) < TimeUtil::CurrentDateTime();
    }
};
