#include "sdk/analytics/LogServiceAdapter.h"

#include "sdk/core/logging/Log.h"

void LogServiceAdapter::Log(const PerformanceMetric& metric) {
    if (!_isBatch)
        return Send(metric);
    if (_waiting.size() >= _batchLimit) {
        ::Log<LogServiceAdapter>::Warn(
            "mPerformanceMetricsList has reached its batching limit of {0}. Removing oldest metric.", _batchLimit);
        _waiting.pop_front();
    }
    _waiting.push_back(metric);
}

void LogServiceAdapter::StartBatch() {
    if (Preconditions::False(_isBatch, "mBatchMode"))
        _isBatch = true;
}

void LogServiceAdapter::EndBatch() {
    if (!Preconditions::True(_isBatch, "mBatchMode"))
        return;
    _isBatch = false;
    for (const PerformanceMetric& metric : std::exchange(_waiting, {}))
        Send(metric);
}

void LogServiceAdapter::Send(PerformanceMetric metric) {
    for (const EntryModifier& modify : _modifiers)
        modify(metric);
    log.LogPerformance(metric);
}
