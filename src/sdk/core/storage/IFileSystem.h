#pragma once

#include "sdk/core/util/Result.h"

#include <QStringList>

#include <memory>

// A file that is written bit by bit. It is closed when this goes.
class IFileStream {
public:
    IFileStream() = default;
    IFileStream(const IFileStream&) = delete;
    IFileStream& operator=(const IFileStream&) = delete;
    virtual ~IFileStream() = default;

    virtual Result<> Write(const QByteArray& bytes) = 0; // a kill of the game no longer loses them
    virtual Result<> FlushToDisk() = 0;                  // nor does a power cut
};

// The files of the device, so that a test can put others in their place: `FileSystem` and `FileSystemInMemory`.
class IFileSystem {
public:
    template <class T> using Answer = Result<QString, T>;

    IFileSystem() = default;
    IFileSystem(const IFileSystem&) = delete;
    IFileSystem& operator=(const IFileSystem&) = delete;
    virtual ~IFileSystem() = default;

    virtual Answer<QByteArray> ReadAllBytes(const QString& path) const = 0;
    virtual Result<> WriteAllBytes(const QString& path, const QByteArray& bytes) = 0; // all of them or none
    virtual std::unique_ptr<IFileStream> Create(const QString& path) = 0; // an empty file; null if that is not possible
    virtual bool Exists(const QString& path) const = 0;
    virtual int64_t Size(const QString& path) const = 0; // 0 if there is no such file
    virtual Result<> Delete(const QString& path) = 0;    // fine if there is none

    virtual bool DirectoryExists(const QString& path) const = 0;
    virtual Result<> CreateDirectory(const QString& path) = 0; // with all those above it
    virtual Result<> DeleteDirectory(const QString& path, bool recursive = false) = 0;
    virtual Answer<QStringList> GetFiles(const QString& directory) const = 0; // their paths, by name
    virtual Answer<QStringList> GetDirectories(const QString& directory) const = 0;

    virtual Result<> Move(const QString& source, const QString& destination) = 0; // never over another one

    Answer<QString> ReadAllText(const QString& path) const {
        return ReadAllBytes(path).Map([](const QByteArray& bytes) { return QString::fromUtf8(bytes); });
    }
    Result<> WriteAllText(const QString& path, const QString& contents) {
        return WriteAllBytes(path, contents.toUtf8());
    }
    Answer<QStringList> ReadAllLines(const QString& path) const {
        return ReadAllText(path).Map([](QString text) {
            if (text.endsWith('\n'))
                text.chop(1);
            return text.isEmpty() ? QStringList() : text.replace("\r\n", "\n").split('\n');
        });
    }
};
