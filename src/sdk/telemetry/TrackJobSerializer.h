#pragma once

#include "sdk/telemetry/TrackRecord.h"

// A record as one line of a queue file: its fields as JSON, and behind the last comma its kind and the version of the
// line. Older versions are read, too.
struct TrackJobSerializer {
    static QString Serialize(const TrackRecord& record);
    static std::optional<TrackRecord> Deserialize(const QString& line); // nothing if its members cannot be read
};
