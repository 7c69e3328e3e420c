#include "sdk/payments/PassthroughDataRepository.h"

#include "sdk/core/json/Json.h"
#include "sdk/core/logging/Log.h"
#include "sdk/core/storage/Preferences.h"

namespace {

// Other writers leave out the zone: then it is UTC, too.
QDateTime ReadTime(const QString& text) {
    QDateTime time = QDateTime::fromString(text, Qt::ISODateWithMs);
    if (!time.isValid()) {
        Log<PassthroughData>::Warn(
            "Cannot parse date for PassthroughData. StartTime={0}, code=purchase_requests_load_failed", text);
        return QDateTime::currentDateTimeUtc();
    }
    if (time.timeSpec() == Qt::LocalTime)
        time.setTimeSpec(Qt::UTC);
    return time.toUTC();
}

} // namespace

PassthroughData PassthroughData::FromJsonDict(const JsonObject& json) {
    return {json.GetOrThrow<QString>("request_id"),
            json.GetOrThrow<QString>("product_id"),
            ReadTime(json.GetOrThrow<QString>("start_time")),
            json.GetOrThrow<JsonObject>("metadata"),
            json.GetObject("item"),
            json.GetBool("announced")};
}

JsonObject PassthroughData::ToJsonDictionary() const {
    JsonObject json{{"request_id", PurchaseRequestId},
                    {"product_id", ProductId},
                    {"start_time", StartTime.toUTC().toString("yyyy-MM-ddTHH:mm:ss.zzz0000Z")},
                    {"metadata", Metadata},
                    {"item", PurchasableItem}};
    if (IsAnnounced)
        json["announced"] = true;
    return json;
}

PassthroughDataRepository::PassthroughDataRepository(Preferences& preferences) : _preferences(preferences) { Load(); }

void PassthroughDataRepository::Load() {
    const QString text = _preferences.GetString(StorageKey);
    if (text.isEmpty())
        return;
    const JsonValue parsed = Json::Deserialize(text.toUtf8());
    const auto* document = parsed.As<JsonObject>();
    const JsonValue* records = document ? document->Find("passthroughData") : nullptr;
    if (!records || !records->As<JsonObject>()) {
        PutAside(text);
        return;
    }
    _associated = document->GetObject("associated");
    for (const auto& [id, value] : records->As<JsonObject>()->Members()) {
        try {
            _records.push_back(PassthroughData::FromJsonDict(value.To<JsonObject>().value_or(JsonObject())));
            _records.back().PurchaseRequestId = id;
        } catch (const std::runtime_error& error) {
            Log<PassthroughDataRepository>::Warn("Failed to load PassthroughData due to parsing issues. {0}",
                                                 QString(error.what()));
            _unread[id] = value;
        }
    }
}

void PassthroughDataRepository::PutAside(const QString& text) {
    Log<PassthroughDataRepository>::Error("json is malformed, code=passthrough_data_load_failed");
    int number = 1;
    const auto key = [&] { return QString("%1_unread_%2").arg(StorageKey).arg(number); };
    while (_preferences.HasKey(key()))
        ++number;
    _preferences.Set(key(), text);
    _preferences.DeleteKey(StorageKey);
    _preferences.Save();
}

bool PassthroughDataRepository::Store() {
    JsonObject records = _unread;
    for (const PassthroughData& data : _records)
        records[data.PurchaseRequestId] = data.ToJsonDictionary();
    const JsonObject document{{"passthroughData", records}, {"associated", _associated}};
    _preferences.Set(StorageKey, QString::fromUtf8(Json::Serialize(document)));
    const bool isStored = _preferences.Save();
    if (!isStored)
        Log<PassthroughDataRepository>::Warn("PassthroughDataRepository - Saving Failed");
    return isStored;
}

bool PassthroughDataRepository::Add(const PassthroughData& data) {
    std::erase_if(_records, [&](const auto& other) { return other.PurchaseRequestId == data.PurchaseRequestId; });
    _records.push_back(data);
    return Store();
}

bool PassthroughDataRepository::Remove(const QString& purchaseRequestId) {
    if (!std::erase_if(_records, [&](const auto& data) { return data.PurchaseRequestId == purchaseRequestId; }))
        return false;
    _associated.Remove(purchaseRequestId);
    return Store();
}

bool PassthroughDataRepository::Associate(const QString& purchaseRequestId, const QString& transactionId) {
    if (!FindByPurchaseRequestId(purchaseRequestId)) {
        Log<PassthroughDataRepository>::Warn("Unable to associate transaction with passthrough data because "
                                             "passthrough data doesn't exist. purchaseRequestId={0}",
                                             purchaseRequestId);
        return false;
    }
    const JsonObject before = _associated;
    for (const auto& [id, transaction] : before.Members()) {
        if (transaction == JsonValue(transactionId))
            _associated.Remove(id);
    }
    _associated[purchaseRequestId] = transactionId;
    return Store();
}

std::optional<PassthroughData> PassthroughDataRepository::FindByPurchaseRequestId(const QString& id) const {
    const auto found = SelectMany([&](const auto& data, const QString&) { return data.PurchaseRequestId == id; });
    return found.empty() ? std::nullopt : std::optional(found.front());
}

std::optional<PassthroughData> PassthroughDataRepository::FindByTransactionId(const QString& id) const {
    const auto found = SelectMany([&](const auto&, const QString& transaction) { return transaction == id; });
    return id.isEmpty() || found.empty() ? std::nullopt : std::optional(found.front());
}

std::vector<PassthroughData> PassthroughDataRepository::SelectMany(const Matcher& matches) const {
    std::vector<PassthroughData> found;
    std::copy_if(_records.begin(), _records.end(), std::back_inserter(found), [&](const PassthroughData& data) {
        return matches(data, _associated.GetString(data.PurchaseRequestId));
    });
    return found;
}
