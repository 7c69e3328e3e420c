#pragma once

#include <QString>

// The game's log. Lines begin with the class in square brackets and the method: "[PlayerRack]::Discard …". They may
// come from any thread. Secrets stay out of them: players send their logs with a complaint.
class Logger {
public:
    static void Debug(const QString& line);
    static void Info(const QString& line);
    static void Warn(const QString& line);
    static void Error(const QString& line);
};
