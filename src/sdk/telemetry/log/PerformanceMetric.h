#pragma once

#include "sdk/core/json/JsonValue.h"

// One measurement for the log service. All values are texts; a missing one is null.
struct PerformanceMetric {
    QString Metric; // its name there
    JsonObject Fields;

    // With all fields that a metric of this name has: "level" with its "levelId" and what the device was doing.
    static PerformanceMetric Of(const QString& metric, const JsonObject& values);
};
