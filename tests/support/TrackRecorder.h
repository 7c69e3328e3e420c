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

    // What was reported since the last call, as it stands on the wire, in lines that fit into a test. Values that are
    // others each time get a name.
    std::string TakeLines(const std::map<QString, QString>& names = {}) {
        QString lines = "\n";
        for (const TrackRecord& record : std::exchange(records, {})) {
            QString text = record.EventName + ' ' + record.EventVersion + ' ' + QString::fromUtf8(record.Data);
            for (const auto& [value, name] : names)
                text.replace(value, name);
            QString line;
            for (const QString& part : text.simplified().split(',')) {
                if (line.size() + part.size() > 114)
                    lines += std::exchange(line, "   ") + '\n';
                line += part + ',';
            }
            line.chop(1);
            lines += line + '\n';
        }
        return lines.toStdString();
    }

    std::vector<TrackRecord> records;
    std::map<QString, int> counts; // by what was counted or associated
};
