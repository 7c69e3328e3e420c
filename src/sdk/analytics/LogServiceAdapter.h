#pragma once

#include "sdk/telemetry/log/LogServiceBase.h"

#include <deque>

// Brings the measurements of the analytics engine to the log service instead of telemetry. Between the two ends of a
// batch they wait, the newest ones only.
class LogServiceAdapter {
public:
    using EntryModifier = std::function<void(PerformanceMetric& metric)>;

    LogServiceAdapter(LogServiceBase& service, size_t batchLimit) : log(service), _batchLimit(batchLimit) {}

    void Log(const PerformanceMetric& metric);
    void StartBatch();
    void EndBatch();
    void AddEntryModifier(EntryModifier modifier) { _modifiers.push_back(std::move(modifier)); } // when an entry leaves

    LogServiceBase& log;

private:
    void Send(PerformanceMetric metric);

    const size_t _batchLimit;
    bool _isBatch = false;
    std::deque<PerformanceMetric> _waiting;
    std::vector<EntryModifier> _modifiers;
};
