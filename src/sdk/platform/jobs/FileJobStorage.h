#pragma once

#include "sdk/core/threading/Batcher.h"
#include "sdk/core/threading/SingleThreadDispatcher.h"
#include "sdk/platform/jobs/JobStorage.h"

#include <QFile>

// One file for each batch: "TrackCalls0.txt" and on, with a job on each line. A thread of its own writes them.
class FileJobStorage : public IBatchedJobStorage {
public:
    FileJobStorage(const QString& folder, const QString& fileName, const BatcherSettings& settings);
    ~FileJobStorage() override; // writes what waits

    void Init() override;
    void Store(const QString& job) override;
    int32_t BeginBatch() override;
    void EndBatch(int32_t batch) override;

private:
    // All of these run on the thread of the files.
    void Load();
    QStringList Read(const QString& path) const;
    void Write(const QString& job);
    void Open(int32_t batch);
    void Delete(int32_t batch);
    void Fail(const char* what);

    QString PathOf(int32_t batch) const { return _stem + QString::number(batch) + ".txt"; }
    void Tell(std::function<void(FileJobStorage&)> news); // on the main thread, unless the storage is gone by then

    const QString _folder;
    const QString _stem;
    const BatcherSettings _settings;
    const std::shared_ptr<FileJobStorage*> _self;
    int32_t _batch = 0;

    QFile _file; // closed while nothing can be written
    int32_t _openBatch = 0;
    int64_t _usedStorage = 0;
    SingleThreadDispatcher _files; // ends first
};
