#pragma once

#include "sdk/core/logging/LogLevel.h"
#include "sdk/platform/service/QemDependencyServicesCommon.h"

struct LogSettings {
    bool SplunkLoggingEnabled = true;
    QString SplunkLoggingMatchPattern = ".*"; // the loggers whose lines are sent
    LogLevel SplunkLoggingLevel = LogLevel::Error;
    double SplunkLoggingSampleRate = 1;
};

// `LogServiceBase`, and what brings the SDK's log to it. The game leaves it out unless it is asked to send its log.
struct QemDependencyServicesLog : Qem::Needs<QemDependencyCorePlatform, QemDependencyServicesCommon> {
    void Init(Qem::Builder& builder) override;
};
