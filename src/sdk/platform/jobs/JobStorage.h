#pragma once

#include "sdk/core/Event.h"

#include <QString>

// Keeps the jobs of a `Batcher` until their batch is sent, so that a kill loses none. A job is one line of text; its
// owner writes and reads it:
//
//     storage->Init();                          // tells `OnJobLoaded` what the last run left behind
//     storage->Store(line);                     // with each job that is added
//     const int32_t batch = storage->BeginBatch(); // the jobs so far are sent now
//     storage->EndBatch(batch);                 // and have arrived
//
// What must be kept although its batch has ended is stored again.
class IBatchedJobStorage {
public:
    IBatchedJobStorage() = default;
    IBatchedJobStorage(const IBatchedJobStorage&) = delete;
    IBatchedJobStorage& operator=(const IBatchedJobStorage&) = delete;
    virtual ~IBatchedJobStorage() = default;

    virtual void Init() = 0;
    virtual void Store(const QString& job) = 0;
    virtual int32_t BeginBatch() = 0; // the number of the batch that is complete now
    virtual void EndBatch(int32_t batch) = 0;

    Event<QString> OnJobLoaded;
    Event<> OnInsufficientJobStorage; // the disk is full; jobs are not kept until the next batch
};
