#include "sdk/platform/jobs/PreferencesJobStorage.h"

#include "sdk/core/logging/Log.h"

void PreferencesJobStorage::Init() {
    constexpr int32_t mostBatches = 1000; // the stored number may be any
    std::vector<std::pair<int32_t, QString>> jobs;
    const int32_t last = std::min(_preferences.GetInt(MaxBatchIdKey(), -1), mostBatches);
    for (int32_t batch = 0; batch <= last; ++batch) {
        const QString stored = _preferences.GetString(KeyOf(batch));
        _usedStorage += stored.size();
        for (const QString& job : stored.split('\n', Qt::SkipEmptyParts)) {
            jobs.emplace_back(batch, job);
            AddLoaded(batch, 1);
        }
    }
    SetFirstBatch(jobs.empty() ? 0 : jobs.back().first + 1);
    for (const auto& [batch, job] : jobs)
        OnJobLoaded.Raise(job, batch);
}

void PreferencesJobStorage::Write(int32_t batch, const QString& job) {
    const int64_t most = _settings.MaxStorageUsage;
    if (most > 0 && job.size() > most)
        return Log<PreferencesJobStorage>::Error("The job is larger than MaxStorageUsage:{0} Job.Length:{1}", most,
                                                 job.size());
    const QString before = _preferences.GetString(KeyOf(batch));
    QStringList jobs = before.split('\n', Qt::SkipEmptyParts);
    const auto isTooMuch = [&] {
        const int64_t used = _usedStorage - before.size() + jobs.join('\n').size() + 1 + job.size();
        return jobs.size() >= MaxCallsPerBatch || (most > 0 && used > most);
    };
    while (!jobs.isEmpty() && isTooMuch())
        jobs.removeFirst();
    jobs += job;
    const QString after = jobs.join('\n');
    _usedStorage += after.size() - before.size();
    _preferences.Set(KeyOf(batch), after);
    if (_preferences.GetInt(MaxBatchIdKey(), -1) < batch)
        _preferences.Set(MaxBatchIdKey(), batch);
    _preferences.Save();
}

void PreferencesJobStorage::Delete(int32_t batch) {
    _usedStorage -= _preferences.GetString(KeyOf(batch)).size();
    _preferences.DeleteKey(KeyOf(batch));
    _preferences.Save();
}
