#pragma once

#include "sdk/core/json/JsonValue.h"

#include <QStringList>

#include <map>

// What the maker's telemetry learns of the sessions of a device, and what of it cannot be.
class SessionBook {
public:
    // What a record says of a session, as one line: "started ID", or the beginning and end of one that is over. Nothing
    // for all other records.
    static QString LineOf(const JsonObject& record);

    // Records of one group have an order. Groups have none: what did not get through comes later.
    void Note(const QString& line, const QString& group, int32_t index);

    size_t Sessions() const { return _sessions.size(); }
    size_t Ended() const { return _spans.size(); }
    int64_t SecondsOfEnded() const;
    QStringList Faults() const;

private:
    using Words = std::map<std::pair<QString, int32_t>, QString>; // by group and index: "started", "backgrounded"

    std::map<QString, Words> _sessions;              // by id
    std::vector<std::pair<int64_t, int64_t>> _spans; // of those that are over, in milliseconds
};
