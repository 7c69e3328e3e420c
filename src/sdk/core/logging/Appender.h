#pragma once

#include "sdk/core/logging/LogLevel.h"
#include "sdk/core/util/ExceptionText.h"

#include <QDateTime>
#include <QString>

namespace Dresk {

struct Line {
    LogLevel Level = LogLevel::Info;
    QString Name; // of the class that writes
    QString Message;
    ExceptionText Exception; // both texts are empty if there is none
    QString StackTrace;      // only if the appender asked for it
    QDateTime Time;          // UTC
};

// Where log lines go. It is called on the thread that logs; what it throws is dropped, and so is what it logs itself.
class AppenderBase {
public:
    AppenderBase() = default;
    AppenderBase(const AppenderBase&) = delete;
    AppenderBase& operator=(const AppenderBase&) = delete;
    virtual ~AppenderBase() = default;

    virtual void WriteMessage(const Line& line) = 0;

    // Costly: each line of this level then takes the call stack along.
    virtual bool UsesStackTraceForLevel(LogLevel) const { return false; }
};

} // namespace Dresk
