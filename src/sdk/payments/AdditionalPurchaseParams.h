#pragma once

#include "sdk/core/json/JsonValue.h"

// A card that a player has used before, as the store in the web shows it.
struct WebStoreCardInfo {
    QString Id;
    QString Brand;
    QString CardNumber; // its last digits

    static std::vector<WebStoreCardInfo> ListOf(const JsonList& cards); // as the payments service writes them

    bool operator==(const WebStoreCardInfo&) const = default;
};

// A payment provider of the web store.
struct Vendor {
    QString Name;
    bool Preferred = false;
    JsonObject Metadata;
    JsonObject Attributes;
    JsonObject ProductPricing;

    bool operator==(const Vendor&) const = default;
};

// What the payments service says of a buyer before the purchase. A phone's store knows all of it by itself.
struct AdditionalPurchaseParams {
    QString UserHash;
    std::vector<Vendor> Vendors;
    QString Email; // for the receipt
    std::vector<WebStoreCardInfo> SavedCards;

    static AdditionalPurchaseParams FromDictionary(const QString& userHash, const JsonObject& answer);
};
