#pragma once

#include "sdk/analytics/YarbService.h"

// The variables of one experiment, as a configuration. They are fetched once; if there are none, that is the answer as
// long as this object lives. No build uses it yet: it is there for experiments that change the configuration.
class YarbRemoteConfigProvider {
public:
    using Config = std::optional<std::map<QString, QString>>;

    YarbRemoteConfigProvider(YarbService& yarb, const QString& experiment,
                             const std::map<QString, QString>& attributes = {},
                             YarbEnvironment environment = YarbEnvironment::Production)
        : _yarb(yarb),
          _query{{experiment}, attributes, environment} {}

    Task<Config> GetConfig(); // ends once a player has logged in and somebody has asked after that

private:
    Task<void> Update();

    YarbService& _yarb;
    const YarbQuery _query;
    TaskSource<Config> _config;
    bool _isUpdating = false;

public:
    Lifetime lifetime;
};
