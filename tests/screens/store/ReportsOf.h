#pragma once

#include "app/Application.h"
#include "standin/desks/TelemetryDesk.h"
#include "support/Frames.h"

#include <QRegularExpression>

// What the maker has been told under this name since the last call of `ForgetReports`, each report as a whole. An ad's
// own long number is "ad 1", "ad 2" and so on.
inline QStringList ReportsOf(Application& application, const QString& counter) {
    application.telemetry.SendImmediately();
    Frame();
    static const QRegularExpression longNumber("[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}");
    QStringList reports;
    QStringList ads;
    for (const JsonObject& record : application.standin.games.Get<TelemetryDesk>().records) {
        if (record.GetString("counter") != counter)
            continue;
        QStringList fields;
        for (const char* field : {"kingdom", "phylum", "class", "family", "genus", "value", "attribute"})
            fields += record.GetString(field);
        QString report = fields.join('|');
        if (const auto ad = longNumber.match(report); ad.hasMatch()) {
            if (!ads.contains(ad.captured()))
                ads += ad.captured();
            report.replace(ad.captured(), "ad " + QString::number(1 + ads.indexOf(ad.captured())));
        }
        reports += report;
    }
    return reports;
}

inline void ForgetReports(Application& application) {
    application.telemetry.SendImmediately();
    Frame();
    application.standin.games.Get<TelemetryDesk>().records.clear();
}
