#pragma once

#include "sdk/core/Event.h"

#include <QString>

#include <map>

// Keeps the jobs of a queue until each of them has ended, so that a kill loses none. A job is one line of text; its
// owner writes and reads it:
//
//     storage->Init();                            // tells `OnJobLoaded` what earlier runs left behind
//     const int32_t batch = storage->Store(line); // with each job that is added
//     storage->EndJob(batch);                     // it has arrived, or never will
//
// The jobs lie in batches, which go with the last of their jobs. One that never ends comes back at the next start.
class IBatchedJobStorage {
public:
    static constexpr int32_t MostJobsInBatch = 1000;

    IBatchedJobStorage() = default;
    IBatchedJobStorage(const IBatchedJobStorage&) = delete;
    IBatchedJobStorage& operator=(const IBatchedJobStorage&) = delete;
    virtual ~IBatchedJobStorage() = default;

    virtual void Init() = 0;

    int32_t Store(const QString& job) {
        if (_jobsInBatch == MostJobsInBatch)
            BeginBatch();
        ++_jobsInBatch;
        ++_jobs[_batch];
        Write(_batch, job);
        return _batch;
    }

    void BeginBatch() { // so that those which are sent now can go together
        if (std::exchange(_jobsInBatch, 0) > 0)
            ++_batch;
    }

    void EndJob(int32_t batch) {
        const auto jobs = _jobs.find(batch);
        if (jobs == _jobs.end() || --jobs->second > 0)
            return;
        _jobs.erase(jobs);
        if (batch == _batch)
            BeginBatch();
        Delete(batch);
    }

    Event<QString, int32_t> OnJobLoaded; // and the batch in which it still lies
    Event<> OnInsufficientJobStorage;    // there is no room; what comes is not kept until the next batch

protected:
    virtual void Write(int32_t batch, const QString& job) = 0;
    virtual void Delete(int32_t batch) = 0;

    void SetFirstBatch(int32_t batch) { _batch = batch; } // behind those of earlier runs
    void AddLoaded(int32_t batch, int32_t jobs) { _jobs[batch] += jobs; }

private:
    std::map<int32_t, int32_t> _jobs; // which have not ended, by batch
    int32_t _batch = 0;
    int32_t _jobsInBatch = 0;
};
