/*
 * Keeps the open purchase requests in memory and mirrors them, as one JSON document, to a single
 * key in the preferences. Beside the records stands a map from request id to transaction id, so
 * that a transaction can lead back to its request. Construction first reads the current document
 * and then merges an older list format into it. Later changes are made in memory and then write
 * the whole document anew, while the lookups share one filter over the records and their linked
 * transactions.
 */
#include "sdk/payments/PassthroughDataRepository.h"

#include "sdk/core/json/Json.h"
#include "sdk/core/logging/Log.h"
#include "sdk/core/storage/Preferences.h"

#include <QSet>

namespace {

// Only these two names differ in the old format; the remaining keys keep the defaults of the
// schema.
constexpr PassthroughDataKeySchema legacyKeys{.StartTimeKey = "start_time_8601",
                                              .PurchasableItemKey = "purchasable_item"};

// Other writers leave out the zone: then it is UTC, too.
QDateTime ReadTime(const QString& text) {
    QDateTime time = QDateTime::fromString(text, Qt::ISODateWithMs);
    if (!time.isValid()) {
        Log<PassthroughData>::Warn(
            "Cannot parse date for PassthroughData. StartTime={0}, code=purchase_requests_load_failed", text);
        // A bad date does not cost the record: the request then counts as started now.
        return QDateTime::currentDateTimeUtc();
    }
    // This changes only the label and not the clock: "10:00:00" without a zone stays 10:00 UTC,
    // where toUTC() alone would shift it by the device's offset. A text with "+02:00" skips this
    // and becomes 08:00 UTC.
    if (time.timeSpec() == Qt::LocalTime)
        time.setTimeSpec(Qt::UTC);
    return time.toUTC();
}

// Pairs compare from left to right, so a product id outweighs an item: (true, false) beats (false,
// true). Equal completeness gives false, and the record already known stays.
bool IsMoreComplete(const PassthroughData& data, const PassthroughData& other) {
    const auto completeness = [](const PassthroughData& each) {
        return std::pair(!each.ProductId.isEmpty(), !each.PurchasableItem.IsEmpty());
    };
    return completeness(data) > completeness(other);
}

} // namespace

PassthroughData PassthroughData::FromJsonDict(const JsonObject& json, const PassthroughDataKeySchema& keys) {
    return {json.GetOrThrow<QString>(keys.PurchaseRequestIdKey),
            json.GetOrThrow<QString>(keys.ProductIdKey),
            ReadTime(json.GetOrThrow<QString>(keys.StartTimeKey)),
            json.GetOrThrow<JsonObject>(keys.MetadataKey),
            json.GetObject(keys.PurchasableItemKey),
            json.GetBool("announced")};
}

JsonObject PassthroughData::ToJsonDictionary() const {
    // Load reads these names back through the default key schema, so both must change together.
    // The literal zeros stretch the milliseconds to seven digits: 12:30:05.042 is written as
    // 12:30:05.0420000Z.
    JsonObject json{{"request_id", PurchaseRequestId},
                    {"product_id", ProductId},
                    {"start_time", StartTime.toUTC().toString("yyyy-MM-ddTHH:mm:ss.zzz0000Z")},
                    {"metadata", Metadata},
                    {"item", PurchasableItem}};
    if (IsAnnounced)
        json["announced"] = true;
    return json;
}

PassthroughDataRepository::PassthroughDataRepository(Preferences& preferences) : _preferences(preferences) {
    // Must come first: the takeover compares with the records loaded here, and its Store()
    // overwrites the whole document.
    Load();
    TakeOverLegacy();
}

void PassthroughDataRepository::Load() {
    const QString text = _preferences.GetString(StorageKey);
    if (text.isEmpty())
        return Log<PassthroughDataRepository>::Info(
            "PassthroughDataRepository - unable to load. Data doesn't exist in storage. key={0}", StorageKey);
    const JsonValue parsed = Json::Deserialize(text.toUtf8());
    const auto* document = parsed.As<JsonObject>();
    const JsonValue* records = document ? document->Find("passthroughData") : nullptr;
    if (!records || !records->As<JsonObject>()) {
        Log<PassthroughDataRepository>::Error("json is malformed, code=passthrough_data_load_failed");
        // The next Store() writes to the same key, so the unreadable text has to move away before
        // that.
        PutAside(StorageKey);
        return;
    }
    _associated = document->GetObject("associated");
    for (const auto& [id, value] : records->As<JsonObject>()->Members()) {
        try {
            // A value that is no object becomes an empty one, which lacks the required keys and so
            // ends in the catch below.
            _records.push_back(PassthroughData::FromJsonDict(value.To<JsonObject>().value_or(JsonObject())));
            // The key in the document wins over the id inside the record.
            _records.back().PurchaseRequestId = id;
        } catch (const std::runtime_error& error) {
            Log<PassthroughDataRepository>::Warn("Failed to load PassthroughData due to parsing issues. {0}",
                                                 QString(error.what()));
            // Kept raw, so that Store() writes it back instead of losing it. Lookups and removals
            // do not see it.
            _unread[id] = value;
        }
    }
}

// The old text goes only when all that could be read of it is stored here.
void PassthroughDataRepository::TakeOverLegacy() {
    const JsonValue parsed = Json::Deserialize(_preferences.GetString(LegacyStorageKey).toUtf8());
    const auto* legacy = parsed.As<JsonList>();
    if (!legacy)
        return;
    const bool isAllRead = Merge(*legacy);
    // If saving fails, the old text stays and the next start merges it again; records are matched
    // by id, so none is doubled.
    if (!Store())
        return;
    if (!isAllRead)
        return PutAside(LegacyStorageKey);
    _preferences.DeleteKey(LegacyStorageKey);
    _preferences.Save();
}

bool PassthroughDataRepository::Merge(const JsonList& legacy) {
    bool isAllRead = true;
    // Ids seen in this list only. Of two entries with the same id the first is used, and the
    // second makes the list count as not fully read, so its text is kept.
    QSet<QString> taken;
    for (const JsonValue& each : legacy) {
        try {
            const auto json = each.To<JsonObject>().value_or(JsonObject());
            const PassthroughData data = PassthroughData::FromJsonDict(json, legacyKeys);
            if (taken.contains(data.PurchaseRequestId))
                throw std::runtime_error("There are several with the same id.");
            taken += data.PurchaseRequestId;
            const auto known = std::ranges::find(_records, data.PurchaseRequestId, &PassthroughData::PurchaseRequestId);
            if (known == _records.end())
                _records.push_back(data);
            else if (IsMoreComplete(data, *known))
                *known = data;
            // The link is taken over even when the known record was kept.
            if (const QString transaction = json.GetString("transaction_id"); !transaction.isEmpty())
                Link(data.PurchaseRequestId, transaction);
        } catch (const std::runtime_error& error) {
            Log<PassthroughDataRepository>::Warn("Failed to load legacy Purchase Requests due to parsing issues. {0}",
                                                 QString(error.what()));
            isAllRead = false;
        }
    }
    return isAllRead;
}

void PassthroughDataRepository::PutAside(const QString& key) {
    // Counts up to the first unused key, so that a text put aside earlier survives: if the one
    // ending in "_unread_1" exists, this one goes to "_unread_2".
    int number = 1;
    const auto free = [&] { return QString("%1_unread_%2").arg(key).arg(number); };
    while (_preferences.HasKey(free()))
        ++number;
    _preferences.Set(free(), _preferences.GetString(key));
    _preferences.DeleteKey(key);
    _preferences.Save();
}

bool PassthroughDataRepository::Store() {
    // The unread records go in first, so a readable record with the same id replaces its raw form.
    JsonObject records = _unread;
    for (const PassthroughData& data : _records)
        records[data.PurchaseRequestId] = data.ToJsonDictionary();
    const JsonObject document{{"passthroughData", records}, {"associated", _associated}};
    _preferences.Set(StorageKey, QString::fromUtf8(Json::Serialize(document)));
    // A failed save does not undo the change in memory; the next successful one carries it along.
    const bool isStored = _preferences.Save();
    if (!isStored)
        Log<PassthroughDataRepository>::Warn("PassthroughDataRepository - Saving Failed");
    return isStored;
}

bool PassthroughDataRepository::Add(const PassthroughData& data) {
    // Adding a known id replaces its record and moves it to the end, but its link to a transaction
    // remains, unlike with Erase().
    std::erase_if(_records, [&](const auto& other) { return other.PurchaseRequestId == data.PurchaseRequestId; });
    _records.push_back(data);
    return Store();
}

// False means an unknown id, for which nothing is written, or a failed save.
bool PassthroughDataRepository::Remove(const QString& purchaseRequestId) { return Erase(purchaseRequestId) && Store(); }

std::vector<PassthroughData> PassthroughDataRepository::RemoveMany(const Matcher& matches) {
    // These are copies, so erasing below cannot disturb the loop, and one Store() serves them all.
    const std::vector<PassthroughData> found = SelectMany(matches);
    for (const PassthroughData& data : found)
        Erase(data.PurchaseRequestId);
    if (!found.empty())
        Store();
    return found;
}

// Changes memory only; the callers store. The link goes with the record, so that no transaction
// points to a request that is gone.
bool PassthroughDataRepository::Erase(const QString& purchaseRequestId) {
    if (!std::erase_if(_records, [&](const auto& data) { return data.PurchaseRequestId == purchaseRequestId; }))
        return false;
    _associated.Remove(purchaseRequestId);
    return true;
}

bool PassthroughDataRepository::Associate(const QString& purchaseRequestId, const QString& transactionId) {
    if (!FindByPurchaseRequestId(purchaseRequestId)) {
        Log<PassthroughDataRepository>::Warn("Unable to associate transaction with passthrough data because "
                                             "passthrough data doesn't exist. purchaseRequestId={0}",
                                             purchaseRequestId);
        return false;
    }
    Link(purchaseRequestId, transactionId);
    return Store();
}

void PassthroughDataRepository::Link(const QString& purchaseRequestId, const QString& transactionId) {
    // The loop walks a copy because it removes from the original. A transaction belongs to one
    // request at most: if "t1" is linked to "a", linking it to "b" drops the entry of "a".
    const JsonObject before = _associated;
    for (const auto& [id, transaction] : before.Members()) {
        if (transaction == JsonValue(transactionId))
            _associated.Remove(id);
    }
    _associated[purchaseRequestId] = transactionId;
}

std::optional<PassthroughData> PassthroughDataRepository::FindByPurchaseRequestId(const QString& id) const {
    const auto found = SelectMany([&](const auto& data, const QString&) { return data.PurchaseRequestId == id; });
    return found.empty() ? std::nullopt : std::optional(found.front());
}

std::optional<PassthroughData> PassthroughDataRepository::FindByTransactionId(const QString& id) const {
    const auto found = SelectMany([&](const auto&, const QString& transaction) { return transaction == id; });
    // A request without a transaction is matched with an empty text, so an empty id would
    // otherwise find the first unlinked request.
    return id.isEmpty() || found.empty() ? std::nullopt : std::optional(found.front());
}

// Returns copies in stored order; changing one has no effect until it is passed to Add().
std::vector<PassthroughData> PassthroughDataRepository::SelectMany(const Matcher& matches) const {
    std::vector<PassthroughData> found;
    std::copy_if(_records.begin(), _records.end(), std::back_inserter(found), [&](const PassthroughData& data) {
        return matches(data, _associated.GetString(data.PurchaseRequestId));
    });
    return found;
}
