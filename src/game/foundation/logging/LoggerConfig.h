#pragma once

#include <QByteArray>
#include <QDateTime>
#include <QString>

#include <chrono>
#include <functional>

// What a log keeps on the disk, and when it writes.
struct LoggerConfig {
    QString Path;                   // the folder of the files
    QString LogPrefix = "corvane-"; // of their names
    int RotationThreshold = 0;      // days after which a file is deleted; 0 for never
    qint64 MaxFileSize = 0x20000;
    qint64 MaxTotalLogSize = 0x180000;
    qsizetype MaxEntryCount = 10; // lines that wait before they are written at once
    std::chrono::milliseconds AutoSaveInterval = std::chrono::seconds(10);
    int MaxArchiveFiles = 5; // with the current one
    bool EnableConsoleLogs = false;
    bool SkipDebugLogs = false;
    QByteArray EncryptionPassword;   // empty for files in the clear; else AES-256 with the rest of the key zero
    QByteArray InitializationVector; // the same for every file
    std::function<QDateTime()> Now = &QDateTime::currentDateTimeUtc; // names and ages files
};
