#pragma once

#include "sdk/core/json/JsonValue.h"

#include <QDateTime>

#include <functional>

class Preferences;

// How the members of a stored purchase are called.
struct PassthroughDataKeySchema {
    const char* PurchaseRequestIdKey = "request_id";
    const char* ProductIdKey = "product_id";
    const char* StartTimeKey = "start_time";
    const char* MetadataKey = "metadata";
    const char* PurchasableItemKey = "item";
};

// A purchase that has begun and is not finished yet: who wanted what, and since when.
struct PassthroughData {
    QString PurchaseRequestId;
    QString ProductId;
    QDateTime StartTime; // in UTC
    JsonObject Metadata;
    JsonObject PurchasableItem; // as it is stored; empty without one
    bool IsAnnounced = false;   // the buyer has heard of it: what is left is to finish it at the store

    // std::runtime_error if something is missing
    static PassthroughData FromJsonDict(const JsonObject& json, const PassthroughDataKeySchema& keys = {});
    JsonObject ToJsonDictionary() const;

    bool operator==(const PassthroughData&) const = default;
};

// Remembers on the device what has been bought and by whom, also when the game is killed before the store has answered.
// Each change is stored at once, and its answer tells whether that has worked.
//
// What cannot be read is never thrown away, because it may say who has paid. Purchases that an older version of the
// game has left open are taken over.
class PassthroughDataRepository {
public:
    static constexpr auto StorageKey = "passthrough_data_repository";
    static constexpr auto LegacyStorageKey = "IAPPurchaseRequestsCache"; // of the older version

    explicit PassthroughDataRepository(Preferences& preferences);

    bool Add(const PassthroughData& data); // in place of one with the same id
    bool Remove(const QString& purchaseRequestId);
    bool Associate(const QString& purchaseRequestId, const QString& transactionId); // a transaction has one request

    std::optional<PassthroughData> FindByPurchaseRequestId(const QString& purchaseRequestId) const;
    std::optional<PassthroughData> FindByTransactionId(const QString& transactionId) const;

    using Matcher = std::function<bool(const PassthroughData& data, const QString& transactionId)>;
    std::vector<PassthroughData> SelectMany(const Matcher& matches) const;
    std::vector<PassthroughData> RemoveMany(const Matcher& matches); // stored once, however many they are

private:
    void Load();
    void TakeOverLegacy();
    bool Merge(const JsonList& legacy); // false if some of it cannot be read
    void PutAside(const QString& key);
    void Link(const QString& purchaseRequestId, const QString& transactionId);
    bool Erase(const QString& purchaseRequestId);
    bool Store();

    Preferences& _preferences;
    std::vector<PassthroughData> _records;
    JsonObject _unread;     // by request id
    JsonObject _associated; // transactions by request id
};
