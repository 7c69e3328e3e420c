#pragma once

#include "sdk/core/NamedEnum.h"
#include "sdk/core/json/JsonValue.h"

#include <map>
#include <vector>

// What the members of a record are: those of its event, data of a feature's own, or both.
NAMED_ENUM(EventStructureType, Structured, Extension, SemiStructured)

// One thing that is reported, as it waits, lies on the disk and travels. It is a legacy call, such as a count, whose
// name is its kind, or an event of a family: "count.client_make".
struct TrackRecord {
    QString EventNamespace; // null for most
    QString EventName;
    QString EventVersion;
    QByteArray Data; // its members as JSON, without the braces around them
    bool IsCall = false;
    bool IsHeartbeat = false; // bears the time at which it is sent, too
    bool HighPriority = false;
    EventStructureType StructureType = EventStructureType::Structured;
    bool HasPlayerId = false;
    bool HasAppLoadId = false;
    QString BatchUuid; // the service that receives it knows it by these two
    int32_t BatchIndex = -1;
    std::optional<int32_t> StoredIn; // the batch of its copy on the disk

    static TrackRecord OfCall(const QString& kind, const JsonObject& members);
    static TrackRecord OfEvent(const QString& eventNamespace, const QString& name, const QString& version,
                               const JsonObject& members);

    void Add(const char* key, int64_t number); // behind the others, as text
    JsonObject Members() const;
    bool IsValid() const { return !EventName.isEmpty() && !Data.isEmpty(); }

    bool operator==(const TrackRecord&) const = default;

private:
    void SetMembers(const JsonObject& members);
};

// A report of which only a name and some members are known:
//
//     telemetry.LogEvent(TrackEventBuilder("count.iap_purchase", "1.0.0").Datum("value", 1).Datum("phylum",
//     id).Build());
class TrackEventBuilder {
public:
    TrackEventBuilder(const QString& eventName, const QString& eventVersion)
        : TrackEventBuilder({}, eventName, eventVersion) {}
    TrackEventBuilder(const QString& eventNamespace, const QString& eventName, const QString& eventVersion);

    TrackEventBuilder& HighPriority();
    TrackEventBuilder& ClientDeviceTs(std::optional<int64_t> time);          // instead of that of `Build`
    TrackEventBuilder& Datum(const QString& key, const JsonValue& value);    // nothing for null
    TrackEventBuilder& DatumIfSet(const QString& key, const QString& text) { // nothing for a null text
        return text.isNull() ? *this : Datum(key, text);
    }

    TrackRecord Build() const; // an invalid one without any datum

private:
    QString _namespace;
    QString _name;
    QString _version;
    std::map<QString, JsonValue> _data; // events list their members by name
    std::optional<int64_t> _time;
    bool _isHighPriority = false;
};
