#include "sdk/platform/jobs/PreferencesJobStorage.h"

#include "sdk/core/logging/Log.h"

void PreferencesJobStorage::Init() {
    QStringList jobs;
    const int32_t last = std::min(_preferences.GetInt(MaxBatchIdKey(), _settings.MaxConcurrentBatches), 1000);
    for (int32_t batch = 0; batch <= last; ++batch) {
        jobs += _preferences.GetString(KeyOf(batch)).split('\n', Qt::SkipEmptyParts);
        Delete(batch);
    }
    _usedStorage = 0;
    for (const QString& job : jobs) // the owner stores them anew
        OnJobLoaded.Raise(job);
    _preferences.Save();
}

void PreferencesJobStorage::Store(const QString& job) {
    const int64_t most = _settings.MaxStorageUsage;
    if (most > 0 && job.size() > most)
        return Log<PreferencesJobStorage>::Error("The job is larger than MaxStorageUsage:{0} Job.Length:{1}", most,
                                                 job.size());
    const QString before = _preferences.GetString(KeyOf(_batch));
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
    _preferences.Set(KeyOf(_batch), after);
    if (_preferences.GetInt(MaxBatchIdKey()) < _batch)
        _preferences.Set(MaxBatchIdKey(), _batch);
    _preferences.Save();
}

int32_t PreferencesJobStorage::BeginBatch() {
    const int32_t complete = std::exchange(_batch, _batch < _settings.MaxConcurrentBatches ? _batch + 1 : 0);
    Delete(_batch); // what is left of an earlier round
    return complete;
}

void PreferencesJobStorage::EndBatch(int32_t batch) {
    Delete(batch);
    _preferences.Save();
}

void PreferencesJobStorage::Delete(int32_t batch) {
    _usedStorage -= _preferences.GetString(KeyOf(batch)).size();
    _preferences.DeleteKey(KeyOf(batch));
}
