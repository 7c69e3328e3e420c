#include "sdk/core/storage/FileSystemInMemory.h"

#include <QDir>

namespace {

constexpr auto notFound = "The specified path is not found or is invalid (for example, it is on an unmapped drive).";
constexpr auto isDirectory = "path specified a directory.";
constexpr auto diskFull = "Disk Full";

QString Clean(const QString& path) { return QDir::cleanPath('/' + path).replace("//", "/"); }
QString ParentOf(const QString& path) { return path.left(std::max<qsizetype>(path.lastIndexOf('/'), 1)); }
QString Inside(const QString& directory) { return directory.endsWith('/') ? directory : directory + '/'; }

class StreamInMemory : public IFileStream {
public:
    StreamInMemory(FileSystemInMemory& files, const QString& path) : _files(files), _path(path) {}

    Result<> Write(const QByteArray& bytes) override {
        const auto written = _files.ReadAllBytes(_path);
        return written.IsSuccessful() ? _files.WriteAllBytes(_path, written.Value() + bytes)
                                      : Result<>::Failure(written.Error());
    }
    Result<> FlushToDisk() override { return _files.StorageIsFull ? Result<>::Failure(diskFull) : Result<>::Success(); }

private:
    FileSystemInMemory& _files;
    const QString _path;
};

} // namespace

IFileSystem::Answer<QByteArray> FileSystemInMemory::ReadAllBytes(const QString& path) const {
    const auto entry = _entries.find(Clean(path));
    if (entry == _entries.end())
        return Answer<QByteArray>::Failure(notFound);
    return entry->second ? Answer<QByteArray>::Success(*entry->second) : Answer<QByteArray>::Failure(isDirectory);
}

Result<> FileSystemInMemory::WriteAllBytes(const QString& path, const QByteArray& bytes) {
    if (StorageIsFull && !bytes.isEmpty())
        return Result<>::Failure(diskFull);
    if (!DirectoryExists(ParentOf(Clean(path))))
        return Result<>::Failure(notFound);
    if (DirectoryExists(path))
        return Result<>::Failure(isDirectory);
    _entries[Clean(path)] = bytes;
    return Result<>::Success();
}

std::unique_ptr<IFileStream> FileSystemInMemory::Create(const QString& path) {
    return WriteAllBytes(path, "").IsSuccessful() ? std::make_unique<StreamInMemory>(*this, path) : nullptr;
}

bool FileSystemInMemory::Exists(const QString& path) const { return ReadAllBytes(path).IsSuccessful(); }

int64_t FileSystemInMemory::Size(const QString& path) const { return ReadAllBytes(path).SuccessOrDefault().size(); }

Result<> FileSystemInMemory::Delete(const QString& path) {
    if (DirectoryExists(path))
        return Result<>::Failure(isDirectory);
    _entries.erase(Clean(path));
    return Result<>::Success();
}

bool FileSystemInMemory::DirectoryExists(const QString& path) const {
    const auto entry = _entries.find(Clean(path));
    return entry != _entries.end() && !entry->second;
}

Result<> FileSystemInMemory::CreateDirectory(const QString& path) {
    const QString clean = Clean(path);
    if (DirectoryExists(clean))
        return Result<>::Success();
    if (Exists(clean))
        return Result<>::Failure("The directory specified by path is a file");
    const auto parent = CreateDirectory(ParentOf(clean));
    if (parent.IsSuccessful())
        _entries[clean] = std::nullopt;
    return parent;
}

Result<> FileSystemInMemory::DeleteDirectory(const QString& path, bool recursive) {
    const QString clean = Clean(path);
    if (!DirectoryExists(clean))
        return Result<>::Failure(notFound);
    const auto isInside = [&clean](const auto& entry) { return entry.first.startsWith(Inside(clean)); };
    if (!recursive && std::ranges::count_if(_entries, isInside) > 0)
        return Result<>::Failure("The directory specified by path is not empty.");
    std::erase_if(_entries, isInside);
    _entries.erase(clean);
    _entries["/"] = std::nullopt; // is always there
    return Result<>::Success();
}

IFileSystem::Answer<QStringList> FileSystemInMemory::EntriesOf(const QString& directory, bool areDirectories) const {
    const QString clean = Clean(directory);
    if (!DirectoryExists(clean))
        return Answer<QStringList>::Failure(notFound);
    QStringList paths;
    for (const auto& [path, content] : _entries) {
        if (path != "/" && ParentOf(path) == clean && !content == areDirectories)
            paths += path;
    }
    return Answer<QStringList>::Success(paths);
}

Result<> FileSystemInMemory::Move(const QString& source, const QString& destination) {
    const QString from = Clean(source);
    const QString to = Clean(destination);
    if (!_entries.contains(from))
        return Result<>::Failure("sourceFileName was not found.");
    if (_entries.contains(to))
        return Result<>::Failure("destFileName already exists.");
    if (!DirectoryExists(ParentOf(to)) || to.startsWith(Inside(from)))
        return Result<>::Failure(notFound);
    auto moved = _entries;
    for (const auto& [path, content] : _entries) {
        if (path == from || path.startsWith(Inside(from))) {
            moved.erase(path);
            moved[to + path.mid(from.size())] = content;
        }
    }
    _entries = std::move(moved);
    return Result<>::Success();
}
