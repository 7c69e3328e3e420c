#include "sdk/platform/service/ServiceClientJwt.h"

#include "sdk/core/logging/Log.h"

#include <QTimeZone>

using SessionResult = Result<ServiceClientJwtError, std::shared_ptr<ServiceSession>>;

struct ServiceClientJwt; // names the log

std::optional<QDateTime> JwtExpiration(const QString& jwt) {
    const QStringList parts = jwt.split('.'); // "JWT", then head, payload and signature
    if (parts.size() < 3 || jwt.size() < 5 || parts[0] != "JWT")
        return std::nullopt;
    QByteArray payload = parts[2].toLatin1();
    payload.replace('-', '+').replace('_', '/'); // either alphabet
    const auto bytes = QByteArray::fromBase64Encoding(payload);
    const JsonValue value = bytes ? Json::Deserialize(*bytes) : JsonValue();
    const auto* object = value.As<JsonObject>();
    const JsonValue* seconds = object ? object->Find("exp") : nullptr;
    if (!seconds || !seconds->As<int64_t>())
        return std::nullopt;
    const QDateTime time = QDateTime::fromSecsSinceEpoch(*seconds->As<int64_t>(), Qt::UTC);
    return time.isValid() ? std::optional(time) : std::nullopt;
}

Task<SessionResult> SessionFromJwt(ServiceClientBase& client, QString jwt, std::optional<int64_t> playerId) {
    const auto expires = JwtExpiration(jwt);
    if (!expires) {
        Log<ServiceClientJwt>::Error("JWT is empty or invalid");
        co_return SessionResult::Failure(ServiceClientJwtError::Invalid, "Invalid JWT");
    }
    if (!playerId) {
        ServicesSettings settings = client.Settings();
        settings.CorvaneServiceUrl = settings.CorvaneExternalServiceUrl;
        const auto answer = co_await client.SimpleRequestJson(
            {.Uri = "session", .Headers = {{"Authorization", jwt}}, .Settings = settings});
        playerId = answer.SuccessOrDefault().GetLong("playerId");
        if (*playerId <= 0) {
            const QString message = answer.Response ? answer.Response->GetHeader("Error-Message") : QString();
            co_return SessionResult::Failure(ServiceClientJwtError::Internal,
                                             message.isEmpty() ? "Invalid Player ID" : message);
        }
    }
    const auto session =
        std::make_shared<ServiceSession>(Xid(*playerId), Snid::QisGameAccount, Snuid(QString::number(*playerId)));
    session->SetToken(jwt, *expires);
    session->SetPlayerId(Pid(*playerId));
    co_return SessionResult::Success(session);
}

Task<Result<ServiceClientJwtError>> JwtLoginProvider::LoginWithJwt(QString jwt) {
    Log<JwtLoginProvider>::Info("LoginWithJwt: [Redacted]");
    _login.reset();
    const auto result = co_await _client.SetSessionFromJwt(std::move(jwt));
    if (result.IsSuccessful()) {
        _login = std::make_unique<Lifetime>();
        _client.SessionExpired.Subscribe(*_login, [this] { SessionExpired.Raise(); });
    }
    co_return result;
}

void JwtLoginProvider::Logout() {
    Log<JwtLoginProvider>::Info("Logout:");
    _login.reset();
    _client.SetSession(nullptr);
}
