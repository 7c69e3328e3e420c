#pragma once

#include "sdk/platform/service/ServiceClientBase.h"

// Another client, with settings of its own for all requests that bring none. What adjusts a client begins here. No
// build uses it yet: it is there for a feature that needs other time limits.
class ServiceClientDecorator : public ServiceClientBase {
public:
    explicit ServiceClientDecorator(std::shared_ptr<ServiceClientBase> decorated,
                                    std::optional<ServicesSettings> settings = {})
        : _decorated(std::move(decorated)),
          _settings(std::move(settings)) {
        _decorated->Ready.Subscribe(lifetime, [this] { Ready.Raise(); });
        _decorated->SessionExpired.Subscribe(lifetime, [this] { SessionExpired.Raise(); });
    }
    ~ServiceClientDecorator() override { lifetime.End(); }

    Task<ServiceClientResult<QString>> RequestString(ServiceRequest request) override {
        return _decorated->RequestString(WithSettings(std::move(request)));
    }
    Task<ServiceClientResult<QString>> SimpleRequestString(ServiceRequest request) override {
        return _decorated->SimpleRequestString(WithSettings(std::move(request)));
    }

    const ServicesSettings& Settings() const override { return _settings ? *_settings : _decorated->Settings(); }

    void SetSession(std::shared_ptr<ServiceSession> session) override { _decorated->SetSession(std::move(session)); }
    Task<Result<ServiceClientJwtError>> SetSessionFromJwt(QString jwt) override {
        return _decorated->SetSessionFromJwt(std::move(jwt));
    }
    std::shared_ptr<ServiceSession> Session() const override { return _decorated->Session(); }
    Task<void> WaitForReady() override { return _decorated->WaitForReady(); }
    void SetInternalAuth() override { _decorated->SetInternalAuth(); }
    void SetXtAppLoadId(std::optional<int64_t> id) override { _decorated->SetXtAppLoadId(id); }
    bool HasUserAuth() const override { return _decorated->HasUserAuth(); }
    bool HasInternalAuth() const override { return _decorated->HasInternalAuth(); }

private:
    ServiceRequest WithSettings(ServiceRequest request) const {
        if (!request.Settings)
            request.Settings = Settings();
        return request;
    }

    std::shared_ptr<ServiceClientBase> _decorated;
    std::optional<ServicesSettings> _settings;
};
