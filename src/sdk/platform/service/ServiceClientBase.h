#pragma once

#include "sdk/core/Task.h"
#include "sdk/core/json/Json.h"
#include "sdk/platform/service/ServiceClientResult.h"
#include "sdk/platform/service/ServiceSession.h"
#include "sdk/platform/service/ServicesSettings.h"

NAMED_ENUM(ServiceClientJwtError, Internal, Invalid)

struct ServiceRequest {
    QString Uri; // behind the address of the service
    WebMethod Method = WebMethod::Get;
    QByteArray Json = {}; // a GET has none
    WebHeaders Headers = {};
    std::shared_ptr<ServiceSession> Session = {};  // instead of the client's
    std::optional<ServicesSettings> Settings = {}; // instead of the client's
    QString LoggedAs = {};                         // what the log says in place of its content, and of the answer's
};

// The client of the maker's service platform: telemetry, experiments and payments go through it.
//
//     const auto answer = co_await client.RequestJson({"track/events", WebMethod::Post, Json::Serialize(events)});
//     if (!answer.IsSuccessful() && answer.IsRetryable)
//         KeepForLater(events);
//
// Derived classes end the `lifetime` first.
class ServiceClientBase {
public:
    ServiceClientBase() = default;
    ServiceClientBase(const ServiceClientBase&) = delete;
    ServiceClientBase& operator=(const ServiceClientBase&) = delete;
    virtual ~ServiceClientBase() = default;

    // In the name of the player, or of the application itself.
    virtual Task<ServiceClientResult<QString>> RequestString(ServiceRequest request) = 0;
    Task<ServiceClientResult<JsonObject>> RequestJson(ServiceRequest request) {
        return ToJson(RequestString(std::move(request)));
    }

    // Without a player or an application behind it.
    virtual Task<ServiceClientResult<QString>> SimpleRequestString(ServiceRequest request) = 0;
    Task<ServiceClientResult<JsonObject>> SimpleRequestJson(ServiceRequest request) {
        return ToJson(SimpleRequestString(std::move(request)));
    }

    virtual const ServicesSettings& Settings() const = 0;

    virtual void SetSession(std::shared_ptr<ServiceSession> session) = 0; // nothing after a logout
    virtual Task<Result<ServiceClientJwtError>> SetSessionFromJwt(QString jwt) = 0;
    virtual std::shared_ptr<ServiceSession> Session() const = 0;
    virtual Task<void> WaitForReady() = 0; // until a player has a token
    virtual void SetInternalAuth() = 0;    // from now on the application speaks for itself
    virtual void SetXtAppLoadId(std::optional<int64_t> id) = 0;
    virtual bool HasUserAuth() const = 0;
    virtual bool HasInternalAuth() const = 0;

    Event<> Ready;          // a session has a token, maybe a new one
    Event<> SessionExpired; // once, until the next `Ready`

private:
    Task<ServiceClientResult<JsonObject>> ToJson(Task<ServiceClientResult<QString>> text);

public:
    Lifetime lifetime;
};
