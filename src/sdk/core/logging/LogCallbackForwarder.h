#pragma once

#include "sdk/core/logging/Log.h"

#include <QMessageLogContext>

// Brings what Qt and other libraries say into the SDK's log. The program's message handler calls it; lines that the SDK
// writes itself are not taken in again. No build installs it: the game has a log of its own, and this is there for
// tools that are built on the SDK.
struct LogCallbackForwarder {
    static void Handler(QtMsgType type, const QMessageLogContext& context, const QString& condition) {
        const bool isError = type == QtCriticalMsg || type == QtFatalMsg;
        const LogLevel level = isError ? LogLevel::Error : type == QtWarningMsg ? LogLevel::Warn : LogLevel::Info;
        Log<LogCallbackForwarder>::Write(level, "{0}\n{1}", condition, context.function ? context.function : "");
    }
};
