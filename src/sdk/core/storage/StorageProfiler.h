#pragma once

#include "sdk/core/Undo.h"
#include "sdk/core/json/JsonValue.h"

#include <map>
#include <mutex>
#include <set>

struct StorageTransferInfo {
    std::vector<uint64_t> InputBytesList; // of every read
    std::vector<uint64_t> OutputBytesList;
    std::set<QString> TransferCallers; // the marked places that read or wrote

    QString ToString() const;
};

struct StorageScopeInfo {
    uint64_t NumberOfCalls = 0;
    StorageTransferInfo TransferInfo;
};

struct StorageProfilingResult {
    std::map<QString, StorageScopeInfo> StorageScopeInfos;
    std::map<QString, StorageTransferInfo> FileTransferInfos;
    StorageTransferInfo TotalTransferInfo;

    QString ToString() const;
    JsonList GetSummary(const QString& runId) const; // one record for each file, and one for all
};

// Counts what is read and written: in total, for each file and for each marked place of the code. Nothing is counted
// unless a `FileSystem` is given one:
//
//     StorageProfiler profiler;
//     FileSystem files(&profiler);
//     const Undo place = profiler.BeginScope("Start-up");
//
// Any thread may use it; a place is that of its thread.
class StorageProfiler {
public:
    void RegisterStorageInputTransfer(const QString& file, uint64_t dataSize);
    void RegisterStorageOutputTransfer(const QString& file, uint64_t dataSize);
    Undo BeginScope(const QString& storageScopeName);

    StorageProfilingResult GetStorageProfilingResult() const;
    void SetState(const StorageProfilingResult& state);
    void Reset() { SetState({}); }

private:
    using Sizes = std::vector<uint64_t> StorageTransferInfo::*;
    void Register(const QString& file, Sizes sizes, uint64_t dataSize);

    mutable std::mutex _lock;
    StorageProfilingResult _state;
};
