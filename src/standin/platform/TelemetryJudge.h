#pragma once

#include "sdk/core/json/JsonValue.h"

// What a strict service says of a report, by the client's own tables.
struct TelemetryJudge {
    static QString FaultOf(const JsonObject& record);                              // empty if it is fine
    static bool HasRepeatedMembers(const QByteArray& text, const JsonValue& read); // reading hides them
    static int32_t MostInGroup(const JsonObject& record);
};
