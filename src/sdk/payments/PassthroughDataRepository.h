#pragma once

#include "sdk/core/json/JsonValue.h"

#include <QDateTime>

#include <functional>

class Preferences;

// A purchase that has begun and is not finished yet: who wanted what, and since when.
struct PassthroughData {
    QString PurchaseRequestId;
    QString ProductId;
    QDateTime StartTime; // in UTC
    JsonObject Metadata;
    JsonObject PurchasableItem; // as it is stored; empty without one
    bool IsAnnounced = false;   // the buyer has heard of it: what is left is to finish it at the store

    static PassthroughData FromJsonDict(const JsonObject& json); // std::runtime_error if something is missing
    JsonObject ToJsonDictionary() const;

    bool operator==(const PassthroughData&) const = default;
};

// Remembers on the device what has been bought and by whom, also when the game is killed before the store has answered.
// Each change is stored at once, and its answer tells whether that has worked.
//
// What cannot be read is never thrown away, because it may say who has paid.
class PassthroughDataRepository {
public:
    static constexpr auto StorageKey = "passthrough_data_repository";

    explicit PassthroughDataRepository(Preferences& preferences);

    bool Add(const PassthroughData& data); // in place of one with the same id
    bool Remove(const QString& purchaseRequestId);
    bool Associate(const QString& purchaseRequestId, const QString& transactionId); // a transaction has one request

    std::optional<PassthroughData> FindByPurchaseRequestId(const QString& purchaseRequestId) const;
    std::optional<PassthroughData> FindByTransactionId(const QString& transactionId) const;

    using Matcher = std::function<bool(const PassthroughData& data, const QString& transactionId)>;
    std::vector<PassthroughData> SelectMany(const Matcher& matches) const;

private:
    void Load();
    void PutAside(const QString& text);
    bool Store();

    Preferences& _preferences;
    std::vector<PassthroughData> _records;
    JsonObject _unread;     // by request id
    JsonObject _associated; // transactions by request id
};
