#pragma once

#include "sdk/analytics/YarbService.h"

// One experiment as a configuration: its variables are fetched once, for all who ask. Whoever gets none has none as
// long as this lives. No build uses it yet: it is there for experiments that change the configuration.
class YarbRemoteConfigProvider {
public:
    using Config = std::optional<std::map<QString, QString>>;

    YarbRemoteConfigProvider(YarbService& yarb, const QString& experiment,
                             const std::map<QString, QString>& attributes = {},
                             YarbEnvironment environment = YarbEnvironment::Production)
        : _yarb(yarb),
          _query{{experiment}, attributes, environment} {}

    Task<Config> GetConfig(); // ends when somebody has logged in and asked

private:
    Task<void> Update();

    YarbService& _yarb;
    const YarbQuery _query;
    TaskSource<Config> _config;
    bool _isUpdating = false;

public:
    Lifetime lifetime;
};
