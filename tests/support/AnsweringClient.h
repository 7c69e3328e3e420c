#pragma once

#include "sdk/platform/service/ServiceClientBase.h"

// Answers what the test tells it to, and remembers what was asked.
struct AnsweringClient : ServiceClientBase {
    AnsweringClient() { session->SetToken("t", QDateTime::currentDateTimeUtc().addDays(1)); }
    ~AnsweringClient() override { lifetime.End(); }

    Task<ServiceClientResult<QString>> RequestString(ServiceRequest request) override {
        asked = request;
        co_return answer;
    }
    Task<ServiceClientResult<QString>> SimpleRequestString(ServiceRequest request) override {
        return RequestString(std::move(request));
    }
    const ServicesSettings& Settings() const override { return settings; }
    void SetSession(std::shared_ptr<ServiceSession>) override {}
    Task<Result<ServiceClientJwtError>> SetSessionFromJwt(QString) override {
        co_return Result<ServiceClientJwtError>::Success();
    }
    std::shared_ptr<ServiceSession> Session() const override { return session; }
    Task<void> WaitForReady() override { co_return; }
    void SetInternalAuth() override {}
    void SetXtAppLoadId(std::optional<int64_t>) override {}
    bool HasUserAuth() const override { return isUser; }
    bool HasInternalAuth() const override { return !isUser; }

    using Outcome = Result<TransportError, QString>;
    void Answer(const QString& text) { answer = ServiceClientResult<QString>(Outcome::Success(text)); }
    void Refuse(const QString& category) {
        WebResponse response{.Status = 400};
        response.Headers["ERROR-CATEGORY"] = category;
        answer = ServiceClientResult<QString>(Outcome::Failure(TransportError::Unknown), response);
    }

    ServicesSettings settings{.CorvaneAppId = "5000"};
    std::shared_ptr<ServiceSession> session = std::make_shared<ServiceSession>(Xid(77), Snid::Anonymous, Snuid("9"));
    ServiceClientResult<QString> answer{Outcome::Success("{}")};
    ServiceRequest asked;
    bool isUser = true;
};
