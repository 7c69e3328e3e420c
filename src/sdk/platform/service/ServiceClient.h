#pragma once

#include "sdk/core/threading/SingleThreadDispatcher.h"
#include "sdk/platform/device/DeviceInfo.h"
#include "sdk/platform/http/WebClient.h"
#include "sdk/platform/service/ServiceClientBase.h"

class ServiceClient : public ServiceClientBase {
public:
    ServiceClient(WebClient& web, ServicesSettings settings, ClientId clientId)
        : _web(web),
          _settings(std::move(settings)),
          _clientId(clientId) {}
    ~ServiceClient() override { lifetime.End(); }

    Task<ServiceClientResult<QString>> RequestString(ServiceRequest request) override;
    Task<ServiceClientResult<QString>> SimpleRequestString(ServiceRequest request) override;

    const ServicesSettings& Settings() const override { return _settings; }

    void SetSession(std::shared_ptr<ServiceSession> session) override;
    Task<Result<ServiceClientJwtError>> SetSessionFromJwt(QString jwt) override;
    std::shared_ptr<ServiceSession> Session() const override { return _session; }
    Task<void> WaitForReady() override { return _ready->GetTask(); }
    void SetInternalAuth() override { _isInternalAuth = true; }
    void SetXtAppLoadId(std::optional<int64_t> id) override { _appLoadId = id; }
    bool HasUserAuth() const override { return !_isInternalAuth && _session && _session->HasToken(); }
    bool HasInternalAuth() const override { return _isInternalAuth; }

private:
    Task<QByteArray> Pack(QByteArray body);
    std::shared_ptr<WebRequest> Prepare(const ServiceRequest& request, const ServicesSettings& settings,
                                        const QByteArray& packed) const;
    void OnToken();
    void CheckExpiry(int32_t number, const WebResponse& response);

    WebClient& _web;
    const ServicesSettings _settings;
    const ClientId _clientId;
    std::shared_ptr<ServiceSession> _session;
    std::unique_ptr<Lifetime> _sessionLifetime; // a replaced session is not heard any more
    std::optional<TaskSource<void>> _ready{std::in_place};
    std::optional<int64_t> _appLoadId;
    bool _isInternalAuth = false;
    bool _isSessionValid = false;
    int32_t _nextRequest = 0;
    int32_t _firstOfSession = 0; // what was asked earlier says nothing of this session
    std::unique_ptr<SingleThreadDispatcher> _packing;
};
