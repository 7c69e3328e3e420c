#pragma once

#include "sdk/core/logging/LogLevel.h"

#include <QDateTime>
#include <QString>

#include <functional>

struct DeviceInfo;
struct LoggerConfig;

// The game's log:
//
//     Logger::Warn("[PlayerRack]::Discard the tile is not in the hand");
//
// Lines begin with the class in square brackets and the method. They may come from any thread and cost it no access to
// the disk. Secrets stay out of them: players send their logs with a complaint. Before `Init` and after `Terminate`
// lines go to Qt's message log only.
class Logger {
public:
    static void Debug(const QString& message) { Log(LogLevel::Debug, message); }
    static void Info(const QString& message) { Log(LogLevel::Info, message); }
    static void Warn(const QString& message) { Log(LogLevel::Warn, message); }
    static void Error(const QString& message) { Log(LogLevel::Error, message); }
    static void Log(LogLevel level, const QString& message);

    // A line of the SDK, under the name of its own logger.
    static void Log(LogLevel level, const QString& name, const QString& message, const QString& exception,
                    const QDateTime& time);

    static void Init(const LoggerConfig& config);
    static void Terminate();
    static void Flush();       // before the game may be killed: all lines are on the disk when it returns
    static QString ReadLogs(); // what the files hold, the oldest line first

    // The report that goes to the maker with a player's complaint, as UTF-8.
    static QByteArray GenerateLogsData(const QString& userMessage, const DeviceInfo& device);

    // Hears each complete line that is kept, on the thread that logs, for the life of the process.
    static void Subscribe(std::function<void(LogLevel, const QString& line)> listener);

    // The log in the game's own way: enciphered, a week long, without debug lines, with the warnings and errors of the
    // SDK. Files in the clear that an earlier version left there are deleted.
    static void InitForGame(const QString& folder, const QByteArray& key, const QByteArray& initializationVector);

    // What such a log holds, without writing to it.
    static QString ReadLogsOfGame(const QString& folder, const QByteArray& key, const QByteArray& initializationVector);
};
