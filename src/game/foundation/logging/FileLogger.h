#pragma once

#include "game/foundation/logging/LogFiles.h"
#include "sdk/core/logging/LogLevel.h"

#include <condition_variable>
#include <mutex>
#include <thread>

// Takes lines from any thread and writes them on one of its own: a line costs the caller no access to the disk.
class FileLogger {
public:
    explicit FileLogger(const LoggerConfig& config);
    FileLogger(const FileLogger&) = delete;
    FileLogger& operator=(const FileLogger&) = delete;
    ~FileLogger(); // writes what is left

    void Write(const QByteArray& line);
    void Flush(); // returns when all lines so far are on the disk
    QByteArray ReadLogs();

private:
    void WriteBatches(const std::stop_token& stopped);

    const std::chrono::milliseconds _interval;
    const qsizetype _mostWaiting;

    std::mutex _lock; // guards the lines and their counts
    std::condition_variable_any _wakesWriter;
    std::condition_variable _written;
    QByteArray _lines;
    qsizetype _waiting = 0;
    uint64_t _taken = 0;
    uint64_t _done = 0;
    bool _isUrgent = false;

    std::mutex _filesLock; // guards the files
    LogFiles _files;
    std::jthread _writer;
};
