#include "sdk/telemetry/TrackRecord.h"

#include "sdk/core/json/Json.h"
#include "sdk/core/threading/TimeUtil.h"
#include "sdk/core/util/Preconditions.h"

#include <array>

namespace {

constexpr std::array semiStructuredMembers{"playerId",  "clientId",       "overrideSnid",
                                           "appLoadId", "clientDeviceTs", "eventData"};

EventStructureType StructureOf(const JsonObject& members) {
    const JsonValue* own = members.Find("eventData");
    if (!own || own->IsNull())
        return EventStructureType::Structured;
    const bool hasOthers = std::ranges::any_of(members.Members(), [](const JsonMember& member) {
        return std::ranges::none_of(semiStructuredMembers, [&](const char* key) { return member.Name == key; });
    });
    return hasOthers ? EventStructureType::Extension : EventStructureType::SemiStructured;
}

} // namespace

TrackRecord TrackRecord::OfCall(const QString& kind, const JsonObject& members) {
    TrackRecord record{.EventName = kind, .IsCall = true};
    record.SetMembers(members);
    return record;
}

TrackRecord TrackRecord::OfEvent(const QString& eventNamespace, const QString& name, const QString& version,
                                 const JsonObject& members) {
    TrackRecord record{.EventNamespace = eventNamespace, .EventName = name, .EventVersion = version};
    record.SetMembers(members);
    record.StructureType = StructureOf(members);
    return record;
}

void TrackRecord::SetMembers(const JsonObject& members) {
    Data = Json::Serialize(members);
    Data = Data.sliced(1, Data.size() - 2);
    HasPlayerId = members.Contains("playerId");
    HasAppLoadId = members.Contains("appLoadId");
}

void TrackRecord::Add(const char* key, int64_t number) {
    Data += QByteArray(Data.isEmpty() ? "" : ",") + '"' + key + "\":\"" + QByteArray::number(number) + '"';
}

JsonObject TrackRecord::Members() const {
    const JsonValue members = Json::Deserialize('{' + Data + '}');
    const auto* object = members.As<JsonObject>();
    return object ? *object : JsonObject();
}

TrackEventBuilder::TrackEventBuilder(const QString& eventNamespace, const QString& eventName,
                                     const QString& eventVersion)
    : _namespace(eventNamespace),
      _name(eventName),
      _version(eventVersion) {
    Preconditions::NotNullOrEmpty(eventName, "eventName");
}

TrackEventBuilder& TrackEventBuilder::HighPriority() {
    _isHighPriority = true;
    return *this;
}

TrackEventBuilder& TrackEventBuilder::ClientDeviceTs(std::optional<int64_t> time) {
    _time = time;
    return *this;
}

TrackEventBuilder& TrackEventBuilder::Datum(const QString& key, const JsonValue& value) {
    if (Preconditions::NotNullOrEmpty(key, "key") && !value.IsNull())
        _data[key] = value;
    return *this;
}

TrackRecord TrackEventBuilder::Build() const {
    if (!Preconditions::False(_data.empty(), "track data is valid"))
        return {};
    std::map<QString, JsonValue> data = _data;
    data.try_emplace("clientDeviceTs", _time.value_or(TimeUtil::CurrentMilliseconds()));
    JsonObject members;
    for (const auto& [key, value] : data)
        members[key] = value;
    TrackRecord record = TrackRecord::OfEvent(_namespace, _name, _version, members);
    record.HighPriority = _isHighPriority;
    return record;
}
