#pragma once

#include "sdk/core/logging/LogLevel.h"

#include <QDateTime>
#include <QString>

namespace Dresk {

struct Line {
    LogLevel Level = LogLevel::Info;
    QString Name; // of the class that writes
    QString Message;
    QString Exception; // "" for none
    QDateTime Time;    // UTC
};

// Where log lines go. It is called on the thread that logs; what it throws is dropped, and so is what it logs itself.
class AppenderBase {
public:
    AppenderBase() = default;
    AppenderBase(const AppenderBase&) = delete;
    AppenderBase& operator=(const AppenderBase&) = delete;
    virtual ~AppenderBase() = default;

    virtual void WriteMessage(const Line& line) = 0;
};

} // namespace Dresk
