#pragma once

#include "sdk/platform/service/ServiceClientBase.h"

// A session for a token that the maker gave elsewhere ("JWT.…"). Without a player id the platform is asked for it.
Task<Result<ServiceClientJwtError, std::shared_ptr<ServiceSession>>>
SessionFromJwt(ServiceClientBase& client, QString jwt, std::optional<int64_t> playerId = {});

// When such a token expires; nothing if it does not say so.
std::optional<QDateTime> JwtExpiration(const QString& jwt);

// Logs a player in and out with such a token.
class JwtLoginProvider {
public:
    explicit JwtLoginProvider(ServiceClientBase& client) : _client(client) {}

    Task<Result<ServiceClientJwtError>> LoginWithJwt(QString jwt);
    void Logout();

    Event<> SessionExpired; // of a player who logged in here

private:
    ServiceClientBase& _client;
    std::unique_ptr<Lifetime> _login;

public:
    Lifetime lifetime;
};
