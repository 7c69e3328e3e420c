#include "sdk/telemetry/TrackJobSerializer.h"

#include "sdk/core/json/Json.h"

#include <QStringList>

namespace {

constexpr int32_t heartbeat = 1; // of the flags under "tag"

// The members as they were written; text that cannot be read whole is damaged.
std::optional<JsonObject> MembersIn(const QString& data) {
    const JsonValue members = Json::Deserialize('{' + data.toUtf8() + '}');
    const auto* object = members.As<JsonObject>();
    return object && !object->IsEmpty() ? std::optional(*object) : std::nullopt;
}

std::optional<TrackRecord> OfCall(const QString& kind, const QString& data) {
    const auto members = MembersIn(data);
    return members && !kind.isEmpty() ? std::optional(TrackRecord::OfCall(kind, *members)) : std::nullopt;
}

std::optional<TrackRecord> OfEvent(const JsonObject& line) {
    const auto members = MembersIn(line.GetString("trackEvent"));
    const QString name = line.GetString("eventName");
    if (!members || name.isEmpty())
        return std::nullopt;
    TrackRecord record =
        TrackRecord::OfEvent(line.GetString("eventNamespace"), name, line.GetString("eventVersion"), *members);
    record.HighPriority = line.GetBool("isHPEvent");
    return record;
}

} // namespace

QString TrackJobSerializer::Serialize(const TrackRecord& record) {
    const QString data = QString::fromUtf8(record.Data);
    JsonObject line;
    if (record.IsCall)
        line = {{"trackCall", data}};
    else
        line = {{"eventNamespace", record.EventNamespace.isNull() ? JsonValue() : JsonValue(record.EventNamespace)},
                {"eventName", record.EventName},
                {"eventVersion", record.EventVersion},
                {"isHPEvent", record.HighPriority},
                {"trackEvent", data}};
    if (!record.BatchUuid.isEmpty()) {
        line["bUuid"] = record.BatchUuid;
        line["bIndex"] = record.BatchIndex;
    }
    if (record.IsHeartbeat)
        line["tag"] = heartbeat;
    const QString text = QString::fromUtf8(Json::Serialize(line)) + ',';
    return record.IsCall ? text + record.EventName + "|v1" : text + "|v2";
}

std::optional<TrackRecord> TrackJobSerializer::Deserialize(const QString& line) {
    const qsizetype comma = line.lastIndexOf(',');
    const QString data = line.left(comma);
    const QStringList kinds = line.mid(comma + 1).split('|');
    if (kinds.size() == 1)
        return OfCall(kinds[0], data);
    const JsonValue value = Json::Deserialize(data.toUtf8());
    const auto* object = value.As<JsonObject>();
    if (!object || kinds.size() != 2)
        return std::nullopt;
    std::optional<TrackRecord> record;
    if (kinds[1] == "v1")
        record = OfCall(kinds[0], object->GetString("trackCall"));
    else if (kinds[1] == "v2")
        record = OfEvent(*object);
    if (!record)
        return std::nullopt;
    record->BatchUuid = object->GetString("bUuid");
    record->BatchIndex = object->GetInt("bIndex", -1);
    record->IsHeartbeat = (object->GetInt("tag") & heartbeat) != 0;
    return record;
}
