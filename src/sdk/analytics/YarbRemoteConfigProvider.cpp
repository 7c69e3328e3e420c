#include "sdk/analytics/YarbRemoteConfigProvider.h"

#include "sdk/core/Undo.h"
#include "sdk/core/logging/Log.h"

using ConfigLog = Log<YarbRemoteConfigProvider>;

Task<YarbRemoteConfigProvider::Config> YarbRemoteConfigProvider::GetConfig() {
    if (!_config.GetTask().HasEnded() && !std::exchange(_isUpdating, true))
        Update();
    return _config.GetTask();
}

Task<void> YarbRemoteConfigProvider::Update() {
    const Undo updated([this] { _isUpdating = false; });
    const AssignmentsResult result = co_await _yarb.Assignments(_query);
    if (!result.IsSuccessful() && result.Error() == YarbServiceError::InternalError) {
        ConfigLog::Debug("There is no session yet; the next one who asks tries again");
        co_return;
    }
    const QString& name = _query.Experiments.front();
    const auto assignments = result.SuccessOrDefault();
    const auto found = assignments.find(name);
    if (found != assignments.end() && found->second.IsSuccessful() && found->second.Value().HasVariables) {
        _config.Set(found->second.Value().Variables);
        co_return;
    }
    ConfigLog::Error("The experiment {0} has no configuration: {1}", name,
                     result.IsSuccessful() ? QString("it was not assigned, or has no variables")
                                           : result.Info().ToString());
    _config.Set(std::nullopt);
}
