#include "standin/platform/TelemetryJudge.h"

#include "sdk/telemetry/TelvoCatalogue.h"
#include "sdk/telemetry/TrackCalls.h"

namespace {

constexpr int64_t earliest = 946'684'800; // the year 2000, in seconds
constexpr int64_t latest = 4'102'444'800; // the year 2100

bool IsTime(int64_t time, int64_t unitsInSecond) {
    return time >= earliest * unitsInSecond && time <= latest * unitsInSecond;
}

// Whole numbers are fractions, too. Calls say null for what they do not know.
bool IsLike(const JsonValue& sample, const JsonValue& value, bool isCall) {
    return value.index() == sample.index() || (sample.As<double>() && value.As<int64_t>())
           || (isCall && value.IsNull());
}

bool IsFrame(const QString& key) { // of each record, whatever it tells
    return key == "telvoEvent" || key == "index" || key == "eventNamespace" || key == "eventName";
}

QString FaultOfMembers(const JsonObject& record, const JsonObject& sample, bool isCall) {
    const bool isHeartbeat = record.GetString("counter") == "csharp";
    for (const auto& [key, value] : record.Members()) {
        const bool isId = key == "playerId" || key == "appLoadId" || (key == "phylum" && isHeartbeat);
        if (IsFrame(key) || (isId && (value.As<int64_t>() || value.As<QString>())))
            continue;
        const JsonValue* known = sample.Find(key);
        if (!known)
            return "There is no " + key;
        if (!IsLike(*known, value, isCall))
            return key + " is of another type";
    }
    return "";
}

} // namespace

QString TelemetryJudge::FaultOf(const JsonObject& record) {
    const QString name = record.GetString("telvoEvent", record.GetString("eventName"));
    const int64_t time = record.GetLong("clientDeviceTs");
    if (const JsonObject* call = SampleOfCall(name))
        return IsTime(time, 1000) ? FaultOfMembers(record, *call, true) : "The time makes no sense";
    const JsonObject* family = SampleOfFamily(name.section('.', 0, 0));
    if (record.Contains("eventNamespace"))
        return IsTime(time, 1000) || IsTime(time, 1) ? "" : "The time makes no sense";
    if (!family)
        return "There is no such event";
    const QString version = VersionOfTelvoEvent(name.section('.', 0, 1));
    if (version.isEmpty())
        return (IsTime(time, 1000) || IsTime(time, 1)) && !name.section('.', 2).isEmpty()
                   ? ""
                   : "A time or version is missing";
    if (name.section('.', 2) != version)
        return "The event has another version";
    if (!IsTime(time, name.startsWith("social.") ? 1000 : 1))
        return "The time makes no sense";
    return FaultOfMembers(record, *family, false);
}

namespace {

size_t MembersIn(const JsonValue& value) {
    size_t count = 0;
    if (const auto* list = value.As<JsonList>()) {
        for (const JsonValue& item : *list)
            count += MembersIn(item);
    } else if (const auto* object = value.As<JsonObject>()) {
        for (const JsonMember& member : object->Members())
            count += 1 + MembersIn(member.Value);
    }
    return count;
}

} // namespace

// Each member has one colon outside of quotes.
bool TelemetryJudge::HasRepeatedMembers(const QByteArray& text, const JsonValue& read) {
    size_t colons = 0;
    bool isQuoted = false;
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (text[i] == '\\')
            ++i;
        else if (text[i] == '"')
            isQuoted = !isQuoted;
        else if (text[i] == ':' && !isQuoted)
            ++colons;
    }
    return colons != MembersIn(read);
}

int32_t TelemetryJudge::MostInGroup(const JsonObject& record) {
    if (record.Contains("eventNamespace"))
        return 35;
    return IsHighPriorityCall(record.GetString("telvoEvent")) ? 50 : 100;
}
