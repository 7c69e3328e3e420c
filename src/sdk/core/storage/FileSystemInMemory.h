#pragma once

#include "sdk/core/storage/IFileSystem.h"

#include <map>

// Files that a test can look at, on a disk that it can fill up. Its directories begin at "/".
class FileSystemInMemory : public IFileSystem {
public:
    bool StorageIsFull = false;

    Answer<QByteArray> ReadAllBytes(const QString& path) const override;
    Result<> WriteAllBytes(const QString& path, const QByteArray& bytes) override;
    std::unique_ptr<IFileStream> Create(const QString& path) override;
    bool Exists(const QString& path) const override;
    int64_t Size(const QString& path) const override;
    Result<> Delete(const QString& path) override;

    bool DirectoryExists(const QString& path) const override;
    Result<> CreateDirectory(const QString& path) override;
    Result<> DeleteDirectory(const QString& path, bool recursive) override;
    Answer<QStringList> GetFiles(const QString& directory) const override { return EntriesOf(directory, false); }
    Answer<QStringList> GetDirectories(const QString& directory) const override { return EntriesOf(directory, true); }

    Result<> Move(const QString& source, const QString& destination) override;

private:
    Answer<QStringList> EntriesOf(const QString& directory, bool areDirectories) const;

    std::map<QString, std::optional<QByteArray>> _entries{{"/", std::nullopt}}; // a directory has no content
};
