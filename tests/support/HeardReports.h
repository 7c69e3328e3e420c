#pragma once

#include "sdk/telemetry/TrackServiceBase.h"

// Keeps these members of each report, with a line between them.
class HeardReports : public TrackServiceBase {
public:
    explicit HeardReports(std::vector<const char*> members) : _members(std::move(members)) {}

    TrackResult LogEvent(const TrackRecord& record) override {
        const JsonObject all = record.Members();
        QStringList texts;
        for (const char* member : _members)
            texts += all.GetString(member);
        said += texts.join('|');
        return {};
    }

    QStringList said;

private:
    std::vector<const char*> _members;
};
