#include "sdk/platform/service/ServiceClient.h"

#include "sdk/core/logging/Log.h"
#include "sdk/core/util/Gzip.h"
#include "sdk/platform/http/LoggableWeb.h"
#include "sdk/platform/service/PbrError.h"
#include "sdk/platform/service/ServiceClientJwt.h"

using TextOutcome = Result<TransportError, QString>;
using ServiceLog = Log<ServiceClient>;

namespace {

constexpr qsizetype longBody = 32 * 1024; // to pack it takes a part of a frame

} // namespace

Task<ServiceClientResult<QString>> ServiceClient::RequestString(ServiceRequest request) {
    request.Headers["app-id"] = request.Settings.value_or(_settings).CorvaneAppId;
    const auto session = request.Session ? request.Session : _session;
    if (_isInternalAuth) {
        request.Headers["auth-type"] = "app";
    } else if (session && session->HasToken()) {
        request.Headers["Authorization"] = "token " + session->Token();
        request.Headers["network-id"] = QString::number(static_cast<int32_t>(session->Snid()));
    }
    const int32_t number = _nextRequest;
    const auto result = co_await SimpleRequestString(std::move(request));
    if (result.Response)
        CheckExpiry(number, *result.Response);
    co_return result;
}

Task<ServiceClientResult<QString>> ServiceClient::SimpleRequestString(ServiceRequest request) {
    if (!Preconditions::False(request.Uri.isNull(), "uri"))
        co_return ServiceClientResult(TextOutcome::Failure(TransportError::PreconditionFailed, "Uri is null"));
    if (request.Uri.startsWith('/'))
        request.Uri.remove(0, 1);
    if (_appLoadId) // of now: the body may name it, too, and a long one takes a frame to pack
        request.Headers["Xt-App-Load-Id"] = QString::number(*_appLoadId);
    const ServicesSettings settings = request.Settings.value_or(_settings);
    const bool isPacked = request.Method != WebMethod::Get && settings.MinimumCompressionLength
                          && std::cmp_greater_equal(request.Json.size(), *settings.MinimumCompressionLength);
    const QByteArray packed = isPacked ? co_await Pack(request.Json) : request.Json;
    const auto web = Prepare(request, settings, packed);
    const int32_t number = _nextRequest++;
    const bool isPrivate = !request.LoggedAs.isEmpty();
    if (isPrivate)
        request.Uri = request.Uri.section('?', 0, 0); // from here on it is only logged
    ServiceLog::Info(
        "Request #{2} - Service Call to {0}: {1}", request.Uri,
        [&] { return isPrivate ? request.LoggedAs : LoggableWeb::Record(*web); }, number);
    if (!isPrivate)
        ServiceLog::Trace("{0}", [&] { return LoggableWeb::CurlCall(*web, request.Json); });
    const WebResult result = co_await web->Send();
    if (result.Error == WebError::Timeout && settings.ServiceTimeoutTimeSpan > 0ms) {
        ServiceLog::Info("Response #{1} - Service Call to {0} timed out.", request.Uri, number);
        co_return ServiceClientResult(TextOutcome::Failure(TransportError::Timeout), {}, true);
    }
    if (result.Error == WebError::Canceled) {
        ServiceLog::Info("Response #{1} - Service Call to {0} was canceled.", request.Uri, number);
        co_return ServiceClientResult(TextOutcome::Failure(TransportError::Unknown, "Web request canceled."));
    }
    ServiceLog::Info(
        "Response #{2} - Service Call to {0} completed: {1}", request.Uri,
        [&] {
            if (!result.Response)
                return NameOf(result.Error);
            return isPrivate ? QString::number(result.Response->Status) : LoggableWeb::Record(*result.Response);
        },
        number);
    const QString text = result.Response ? result.Response->Text() : QString();
    const auto fail = [&](const QString& message) {
        const ErrorInfo cause(result.Error, result.Message);
        return ServiceClientResult(TextOutcome::Failure(TransportError::InternalError, message, {}, &cause),
                                   result.Response, result.IsRetryable, result.Error);
    };
    if (!result.IsSuccessful())
        co_return fail("Web request error.");
    if (text.isEmpty() && !_settings.AllowNullHttpResponses)
        co_return fail("Response text is null, which is not allowed by ServicesSettings.");
    co_return ServiceClientResult(TextOutcome::Success(text), result.Response);
}

// A long one aside, so that no frame waits for it.
Task<QByteArray> ServiceClient::Pack(QByteArray body) {
    if (body.size() < longBody)
        co_return Gzip(body);
    if (!_packing)
        _packing = std::make_unique<SingleThreadDispatcher>();
    const auto packed = std::make_shared<TaskSource<QByteArray>>();
    _packing->Invoke(
        [body, packed] { FrameClock::Instance().Post([bytes = Gzip(body), packed] { packed->Set(bytes); }); });
    co_return co_await packed->GetTask();
}

std::shared_ptr<WebRequest> ServiceClient::Prepare(const ServiceRequest& request, const ServicesSettings& settings,
                                                   const QByteArray& packed) const {
    const QByteArray body = request.Method == WebMethod::Get ? QByteArray() : request.Json;
    const bool isPacked = packed.size() < body.size();
    const auto web =
        _web.CreateRequest(request.Method, settings.CorvaneServiceUrl + request.Uri, isPacked ? packed : body);
    if (settings.ServiceTimeoutTimeSpan > 0ms)
        web->Timeout = settings.ServiceTimeoutTimeSpan;
    if (!body.isEmpty())
        web->Headers["Content-Type"] = "application/json";
    for (const auto& [name, value] : request.Headers)
        web->Headers[name] = value;
    if (isPacked) {
        if (web->Headers.contains("Content-Encoding"))
            ServiceLog::Warn("Overwriting the provided Content-Encoding headers with gzip.");
        web->Headers["Content-Encoding"] = "gzip";
    }
    web->Headers.emplace("app-id", settings.CorvaneAppId);
    web->Headers["client-id"] = QString::number(static_cast<int32_t>(_clientId));
    return web;
}

void ServiceClient::SetSession(std::shared_ptr<ServiceSession> session) {
    _session = std::move(session);
    _sessionLifetime = std::make_unique<Lifetime>();
    if (!_session)
        return;
    _session->TokenSet.Subscribe(*_sessionLifetime, [this] { OnToken(); });
    OnToken();
}

// `Ready` comes first: who waited may ask at once, and an answer that the session has expired must count.
void ServiceClient::OnToken() {
    if (HasUserAuth()) {
        _isSessionValid = true;
        _firstOfSession = _nextRequest;
        Ready.Raise();
        _ready->Set();
    } else if (_ready->GetTask().HasEnded()) {
        _ready.emplace();
    }
}

void ServiceClient::CheckExpiry(int32_t number, const WebResponse& response) {
    if (!_isSessionValid || number < _firstOfSession || response.HtmlStatus() != HtmlStatus::Forbidden)
        return;
    const PbrError error = PbrErrorUtils::GetPbrError(response);
    const bool isUnknownAccount =
        error == PbrError::AuthException
        && response.GetHeader("ERROR-MESSAGE").compare("qis.account.accountNotFound", Qt::CaseInsensitive) == 0;
    if (!isUnknownAccount && error != PbrError::AuthExpired && error != PbrError::AuthInvalidated
        && error != PbrError::NetworkTokenInvalid)
        return;
    _isSessionValid = false;
    SessionExpired.Raise();
}

Task<Result<ServiceClientJwtError>> ServiceClient::SetSessionFromJwt(QString jwt) {
    const auto session = co_await SessionFromJwt(*this, std::move(jwt));
    if (session.IsSuccessful())
        SetSession(session.Value());
    else
        ServiceLog::Error("SetSessionFromJwt Error: {0}", session.Info());
    co_return session;
}
