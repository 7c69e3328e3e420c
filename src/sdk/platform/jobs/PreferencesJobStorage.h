#pragma once

#include "sdk/core/storage/Preferences.h"
#include "sdk/core/threading/Batcher.h"
#include "sdk/platform/jobs/JobStorage.h"

// One value of the preferences for each batch, for devices without files for each game. When there is no room, the
// oldest jobs of the batch give way. No build here uses it; one for such a device will.
class PreferencesJobStorage : public IBatchedJobStorage {
public:
    PreferencesJobStorage(Preferences& preferences, const QString& prefix, const BatcherSettings& settings)
        : _preferences(preferences),
          _prefix(prefix),
          _settings(settings) {}

    void Init() override;

    int32_t MaxCallsPerBatch = 100;

protected:
    void Write(int32_t batch, const QString& job) override;
    void Delete(int32_t batch) override;

private:
    QString KeyOf(int32_t batch) const { return _prefix + QString::number(batch); }

    Preferences& _preferences;
    const QString _prefix;
    const BatcherSettings _settings;
    int64_t _usedStorage = 0; // in characters
};
