#pragma once

#include "game/foundation/ServerSettings.h"
#include "sdk/core/json/JsonValue.h"
#include "standin/game/GameServer.h"
#include "standin/platform/PlatformBackend.h"

// The maker's web service on loopback. It checks what a strict one would: the signatures, the player's token, and that
// a call has its fields.
class WebBackend {
public:
    WebBackend(AccountStore& accounts, GameServer& games, const ServerSettings& settings);

    HttpServer server;
    PlatformBackend platform; // at the same address

    // Faults on demand.
    JsonObject refusal;         // of every login, as long as it is not empty
    JsonObject forcedUpdate;    // goes along with every login
    std::vector<QString> asked; // the calls so far, for tests: "POST login"
    HttpRequest last;           // the latest of them

private:
    using Answer = JsonObject (WebBackend::*)(Account& account, const HttpRequest& request);

    HttpResponse Handle(const HttpRequest& request);
    std::optional<HttpResponse> AnswerOthers(const HttpRequest& request);
    HttpResponse AnswerGame(const HttpRequest& request, const QString& call);
    JsonObject LogIn(const HttpRequest& request);
    JsonObject Vip(Account& account, const HttpRequest& request);
    JsonObject PaymentInfo(Account& account, const HttpRequest& request);
    JsonObject GamesIdentity(Account& account, const HttpRequest& request);
    Account* Caller(const HttpRequest& request);
    int64_t FirstId() const; // of a new player
    bool IsSigned(const HttpRequest& request) const;

    AccountStore& _accounts;
    GameServer& _games;
    const ServerSettings& _settings;
    std::map<QString, int64_t> _tokens;     // of the players who have logged in
    std::map<QString, QString> _identities; // devices, and the player's id at the games service
};
