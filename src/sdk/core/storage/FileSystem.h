#pragma once

#include "sdk/core/storage/IFileSystem.h"

#include <QRegularExpression>

#include <functional>

class StorageProfiler;

// The device's own files. No build uses it yet: the game's files are written by `AtomicFile`, and this is there for
// platforms that measure their storage.
class FileSystem : public IFileSystem {
public:
    explicit FileSystem(StorageProfiler* profiler = nullptr) : _profiler(profiler) {}

    Answer<QByteArray> ReadAllBytes(const QString& path) const override;
    Result<> WriteAllBytes(const QString& path, const QByteArray& bytes) override;
    std::unique_ptr<IFileStream> Create(const QString& path) override;
    bool Exists(const QString& path) const override;
    int64_t Size(const QString& path) const override;
    Result<> Delete(const QString& path) override;

    bool DirectoryExists(const QString& path) const override;
    Result<> CreateDirectory(const QString& path) override;
    Result<> DeleteDirectory(const QString& path, bool recursive) override;
    Answer<QStringList> GetFiles(const QString& directory) const override;
    Answer<QStringList> GetDirectories(const QString& directory) const override;

    Result<> Move(const QString& source, const QString& destination) override;

private:
    StorageProfiler* _profiler;
};

// Tells every file in a directory, then those in the directories below it. The pattern may match anywhere in the path.
Result<> RecurseFiles(const IFileSystem& files, const QString& directory, const QRegularExpression& pattern,
                      const std::function<void(const QString& path)>& action);
