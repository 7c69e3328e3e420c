#include "sdk/platform/jobs/FileJobStorage.h"

#include "sdk/core/logging/Log.h"

#include <QDir>
#include <QUuid>

using StorageLog = Log<FileJobStorage>;

namespace {

constexpr size_t roomForBatches = 100; // beside as many jobs as the last run left and the owner adds meanwhile

// What is wrong with a line, or nothing. A file may end in the middle of one, or hold anything after a power cut.
const char* FaultOf(QStringView line) {
    constexpr qsizetype looked = 32;
    if (line.size() < 3)
        return "Serialized string is too short";
    if (std::ranges::any_of(line.first(std::min(looked, line.size())),
                            [](QChar each) { return each.category() == QChar::Other_Control && !each.isSpace(); }))
        return "Serialized string contains wrong char";
    if (!line.contains(','))
        return "Serialized string does not contain 'comma' as separator";
    return line.endsWith(',') ? "Serialized string ends with 'comma'" : nullptr;
}

} // namespace

FileJobStorage::FileJobStorage(const QString& folder, const QString& fileName, const BatcherSettings& settings)
    : _folder(folder),
      _stem(folder + '/' + fileName),
      _settings(settings),
      _self(std::make_shared<FileJobStorage*>(this)),
      _files(2 * static_cast<size_t>(std::max(settings.MaxQueuedJobs, 1)) + roomForBatches) {}

FileJobStorage::~FileJobStorage() {
    _files.Invoke([this] {
        if (_file.size() > 0)
            return;
        _file.remove();
        QDir().rmdir(_folder); // if it is empty
    });
}

void FileJobStorage::Init() {
    _files.Invoke([this] { Load(); });
}

void FileJobStorage::Store(const QString& job) {
    _files.Invoke([this, job] { Write(job); });
}

int32_t FileJobStorage::BeginBatch() {
    const int32_t complete = std::exchange(_batch, _batch < _settings.MaxConcurrentBatches ? _batch + 1 : 0);
    _files.Invoke([this, batch = _batch] { Open(batch); });
    return complete;
}

void FileJobStorage::EndBatch(int32_t batch) {
    _files.Invoke([this, batch] { Delete(batch); });
}

// The files of the last run get other names, under which the next start finds them as well. They go when their jobs are
// stored anew: a kill in between repeats jobs, but loses none.
void FileJobStorage::Load() {
    QStringList old;
    QStringList jobs;
    const QString run = QUuid::createUuid().toString(QUuid::Id128);
    const QDir folder(_folder, QFileInfo(_stem).fileName() + "*.txt", QDir::Time | QDir::Reversed, QDir::Files);
    for (const QString& name : folder.entryList()) {
        const QString kept = QString("%1Old-%2-%3.txt").arg(_stem, run).arg(old.size());
        if (!QFile::rename(folder.filePath(name), kept))
            continue;
        old += kept;
        jobs += Read(kept);
    }
    Open(0);
    if (old.isEmpty())
        return;
    if (const qsizetype tooMany = jobs.size() - _settings.MaxQueuedJobs; tooMany > 0) {
        StorageLog::Info("Dropped {0} calls due to queue size limits.", tooMany);
        jobs.remove(0, tooMany);
    }
    Tell([old, jobs](FileJobStorage& storage) {
        for (const QString& job : jobs)
            storage.OnJobLoaded.Raise(job);
        storage._files.Invoke([&storage, old] {
            for (const QString& path : old) {
                if (storage._file.isOpen())
                    QFile::remove(path);
            }
        });
    });
}

QStringList FileJobStorage::Read(const QString& path) const {
    QFile file(path);
    if (!file.open(QFile::ReadOnly)) {
        StorageLog::Error("Error while loading jobs: {0}", file.errorString());
        return {};
    }
    QStringList lines = QString::fromUtf8(file.readAll()).split('\n', Qt::SkipEmptyParts);
    for (qsizetype i = 0; i < lines.size(); ++i) {
        if (const char* fault = FaultOf(lines[i])) {
            StorageLog::Info("Corrupted data in a stored job. Reason: {0} -- skipping file.", fault);
            lines.resize(i);
        }
    }
    return lines;
}

void FileJobStorage::Write(const QString& job) {
    if (!_file.isOpen())
        return;
    const QByteArray line = job.toUtf8() + '\n';
    if (const char* fault = job.contains('\n') ? "Serialized string is not one line" : FaultOf(job))
        return StorageLog::Error("A job of {0} bytes is not stored. Reason: {1}", line.size(), fault);
    if (_settings.MaxStorageUsage > 0 && _usedStorage + line.size() > _settings.MaxStorageUsage)
        return StorageLog::Error("Storage size limit is reached: {0} of {1} bytes are used, the job has {2}",
                                 _usedStorage, _settings.MaxStorageUsage, line.size());
    if (_file.write(line) != line.size())
        return Fail("Could not write a job, disabling future writes for the remainder of the batch");
    _usedStorage += line.size();
}

void FileJobStorage::Open(int32_t batch) {
    _file.close();
    _openBatch = batch;
    _file.setFileName(PathOf(batch));
    _usedStorage -= _file.size(); // what is left of an earlier round goes
    if (!QDir().mkpath(_folder) || !_file.open(QFile::WriteOnly | QFile::Unbuffered))
        Fail("Error while opening the file of a new batch");
}

void FileJobStorage::Delete(int32_t batch) {
    if (batch == _openBatch)
        _file.close();
    const qint64 size = QFileInfo(PathOf(batch)).size();
    if (QFile::remove(PathOf(batch)))
        _usedStorage -= size;
}

void FileJobStorage::Fail(const char* what) {
    const bool isFull = _file.error() == QFile::ResourceError;
    StorageLog::Error("{0}: {1}", what, _file.errorString());
    _file.close();
    if (!isFull)
        return;
    Delete(_openBatch); // its last line may be half a job
    Tell([](FileJobStorage& storage) { storage.OnInsufficientJobStorage.Raise(); });
}

void FileJobStorage::Tell(std::function<void(FileJobStorage&)> news) {
    FrameClock::Instance().Post([self = std::weak_ptr(_self), news = std::move(news)] {
        if (const auto storage = self.lock())
            news(**storage);
    });
}
