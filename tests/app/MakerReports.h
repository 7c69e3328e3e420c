#pragma once

#include "app/Application.h"
#include "standin/desks/TelemetryDesk.h"
#include "support/Frames.h"

// What the maker has heard of these counters since the last call, each report as its members in this order:
// TakeReports(application, {"league"}, {"kingdom", "class"}) may be "click lobby".
inline QStringList TakeReports(Application& application, const QStringList& counters, const QStringList& members) {
    application.telemetry.SendImmediately();
    Frame();
    QStringList reports;
    for (const JsonObject& record : std::exchange(application.standin.games.Get<TelemetryDesk>().records, {})) {
        if (!counters.contains(record.GetString("counter")))
            continue;
        QStringList texts;
        for (const QString& member : members)
            texts += record.GetString(member);
        reports += texts.join(' ');
    }
    return reports;
}
