#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/Task.h"
#include "sdk/core/util/Result.h"
#include "sdk/telemetry/log/PerformanceMetric.h"

// The maker's log service: it keeps lines and measurements of all games. What it is told waits until somebody has
// logged in, and goes there in batches.
class LogServiceBase {
public:
    LogServiceBase() = default;
    LogServiceBase(const LogServiceBase&) = delete;
    LogServiceBase& operator=(const LogServiceBase&) = delete;
    virtual ~LogServiceBase() = default;

    virtual void Log(const QString& level, const JsonObject& entry) = 0; // "error", and whatever the line tells
    virtual void LogPerformance(const PerformanceMetric& metric) = 0;

    // Each request, by the name of its kind, while it is under way.
    Event<QString, Task<Result<>>> BeginLog;
    Event<QString, Task<Result<>>> BeginLogBatch;
};
