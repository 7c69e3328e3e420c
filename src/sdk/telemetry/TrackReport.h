#pragma once

#include "sdk/telemetry/TrackMembers.h"
#include "sdk/telemetry/TrackRecord.h"

// What is the same in all events of a type.
struct TelvoType {
    struct Constant {
        const char* Key = nullptr;
        const char* Value = nullptr;
    };

    const char* Name; // its family, a dot, and its own name
    const char* Version;
    Constant First{};
    Constant Second{};
};

// The members of an event: the key on the wire, and the field. AsText{Field} sends a number in quotes.
//
//     TELVO_FIELDS(kingdom, ClientMake, appLoadId, AppLoadId)
#define TELVO_FIELDS(...) \
    void Fields(TrackMembers& visit) const { FIELDS_EXPAND(TELVO_FIELDS_VISIT(__VA_ARGS__)) }
#define TELVO_FIELDS_VISIT(key, field, ...) \
    visit(#key, field);                     \
    __VA_OPT__(TELVO_FIELDS_AGAIN FIELDS_PARENS(__VA_ARGS__))
#define TELVO_FIELDS_AGAIN() TELVO_FIELDS_VISIT

// Each member that the events of a family may have, with an empty value of its kind; nothing for an unknown family.
const JsonObject* SampleOfFamily(const QString& family);

// Events bear the second in which they were made; the social ones, and those that have cleared their own time, bear
// the millisecond.
enum class TelvoTime { OfTheFamily, OfTheEvent };

// By the rules of its family, which is the word before the dot. Invalid without any member.
TrackRecord TelvoRecord(const QString& name, const QString& version, const JsonObject& members,
                        TelvoTime time = TelvoTime::OfTheFamily, const QString& eventNamespace = {});

// The record of a legacy call or typed event; an invalid one if it lacks what it needs.
template <class Report> TrackRecord RecordOf(const Report& report) {
    TrackMembers members;
    report.Fields(members);
    if (!members.IsValid())
        return {};
    if constexpr (requires { Report::Kind; }) {
        return TrackRecord::OfCall(Report::Kind, members.Object());
    } else {
        JsonObject all = members.Object();
        for (const auto& [key, value] : {Report::Type.First, Report::Type.Second}) {
            if (key)
                all[key] = value;
        }
        QString eventNamespace;
        if constexpr (requires { report.EventNamespace; })
            eventNamespace = report.EventNamespace;
        constexpr bool hasTime = requires { report.ClientDeviceTs; };
        return TelvoRecord(Report::Type.Name, Report::Type.Version, all,
                           hasTime ? TelvoTime::OfTheEvent : TelvoTime::OfTheFamily, eventNamespace);
    }
}
