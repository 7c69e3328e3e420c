#pragma once

#include "game/foundation/web/StoreRecords.h"

NAMED_ENUM(BillingStatus, Cancel, Ok, Banned, Limit, TransactionError, VerificationError, StoreProductNotFound,
           ServiceNotInitialized, GooglePlayVersionTooOld, GooglePlaySettingsError, FacebookPaymentError)

// How a purchase has ended. `VerificationError` says that the payment is not confirmed yet: the goods may still come.
struct BillingResult {
    QString ProductId;
    QString Category; // the type of the product
    ::BillingStatus BillingStatus = ::BillingStatus::TransactionError;
    bool IsDeclined = false;  // by the store: nobody was charged
    QString PurchasingUserId; // who gets the goods, also if another player has logged in
    QString RequestId;
    double Price = 0;
    QString Currency;
    int64_t Amount = 0;      // what the purchase brings
    QString TransactionDate; // as the store tells it
    bool IsRetried = false;  // the purchase was confirmed when nobody waited any more
    QString CampaignName;

    // The gift of a pack may be tickets, too, and has a word of its own for them.
    ProductType Type() const {
        return Category == "money" || Category == "ticket" ? ProductType::Ticket : ProductType::Chip;
    }
};
