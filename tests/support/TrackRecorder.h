#pragma once

#include "sdk/telemetry/TrackServiceBase.h"

// Keeps what it is told and sends nothing.
class TrackRecorder : public TrackServiceBase {
public:
    TrackResult LogEvent(const TrackRecord& record) override {
        records.push_back(record);
        const JsonObject members = record.Members();
        ++counts[members.GetString("counter", members.GetString("attribute", record.EventName))];
        return {};
    }

    // The records of one name or kind, in their order.
    std::vector<JsonObject> Of(const QString& name) const {
        std::vector<JsonObject> found;
        for (const TrackRecord& record : records) {
            if (record.EventName == name)
                found.push_back(record.Members());
        }
        return found;
    }

    std::vector<TrackRecord> records;
    std::map<QString, int> counts; // by what was counted or associated
};
