#pragma once

#include "game/foundation/logging/LoggerConfig.h"

#include <QFileInfo>

#include <string_view>

// The files of a log, named by the time at which they began. One grows batch by batch until it is a day old or full;
// the oldest are deleted. With a key each file is one cipher text from its start to its end, which is rewritten from
// its last block on when it grows.
//
// A failure goes to Qt's message log under a category of its own, so that it does not come back as a line.
class LogFiles {
public:
    static constexpr std::string_view Category = "log.files";

    explicit LogFiles(LoggerConfig config);
    static QByteArray ReadOnly(const LoggerConfig& config); // what is there; begins and deletes nothing

    bool Append(const QByteArray& batch);
    QByteArray Read() const; // all files, the oldest first; of a damaged one what is left

private:
    struct Existing {};

    LogFiles(LoggerConfig config, Existing);
    void BeginFile();
    void DeleteOldFiles() const;
    QFileInfoList Files() const; // the newest first
    QDateTime BeginOf(const QFileInfo& file) const;
    bool IsDue() const;
    void AppendTo(QFile& file, QByteArray batch) const;
    QByteArray ReadFile(const QFileInfo& info) const;

    LoggerConfig _config;
    QDateTime _begin;
    QString _path;
};
