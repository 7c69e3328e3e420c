#pragma once

#include "game/foundation/web/WebCall.h"
#include "sdk/core/json/JsonRecord.h"
#include "sdk/core/util/StringUtil.h"
#include "sdk/platform/http/WebClient.h"

// A field of a call and its value as it is sent: flags as true and false, enumerations by name.
//
// Pitfall: "retry" and "claim_daily_bonus" are digits, so they are given as numbers.
struct WebField {
    template <class T> WebField(const char* name, const T& value) : Name(name), Value(TextOf(value)) {}

    QString Name;
    QString Value;

private:
    template <class T> static QString TextOf(const T& value) {
        if constexpr (std::is_same_v<T, bool>)
            return value ? "true" : "false";
        else
            return StringUtil::ToStringInvariant(value);
    }
};
using WebFields = std::vector<WebField>;

// The game's own web service:
//
//     const auto bonus = co_await web.Ask<DailyBonusResponse>(WebCalls::DailyBonus,
//                                                             {{"uid", user.UserId}, {"claim_daily_bonus", 0}});
//     if (!bonus)
//         co_return; // no answer: the log says why
//
// A refusal of the service is an answer, too: the record says so.
class WebService {
public:
    WebService(WebClient& client, const ServerSettings& settings) : _client(client), _settings(settings) {}

    template <Record T> Task<std::optional<T>> Ask(const WebCall& call, WebFields fields = {}) {
        return AskFor<T>(&call, std::move(fields));
    }
    // For what belongs to the player. If the player logs out before the answer comes, whoever awaits it is cancelled.
    template <Record T> Task<std::optional<T>> AskForPlayer(const WebCall& call, WebFields fields = {}) {
        return UnlessLoggedOut(Ask<T>(call, std::move(fields)));
    }
    template <class Answer> Task<Answer> UnlessLoggedOut(Task<Answer> asked) { // the same for any other wait
        const int player = _player;
        co_await asked;
        if (player != _player)
            throw Cancelled();
        co_return co_await asked;
    }
    void ForgetPlayer() { ++_player; }

    // True for an answer of any kind.
    Task<bool> Send(const WebCall& call, WebFields fields = {}) { return SendOnly(&call, std::move(fields)); }

    // To an address that the service has given out for it.
    Task<bool> Upload(QString url, QByteArray bytes, QString contentType);

    // As a form with one file. No screen sends one yet.
    Task<bool> UploadScreenshot(QString name, QString date, QByteArray picture);

    void SetWebToken(const QString& token) { _token = token; } // goes along with every later call

    ::Environment Environment = Environment::Production;
    QString HttpHost() const { return _settings.WebUrl(Environment); }
    QString WebSite() const { return _settings.WebSiteUrl; }

private:
    template <Record T> Task<std::optional<T>> AskFor(const WebCall* call, WebFields fields) {
        const std::optional<JsonObject> answer = co_await SendCall(call, std::move(fields));
        if (!answer)
            co_return std::nullopt;
        co_return JsonRecord::Read<T>(*answer);
    }
    Task<bool> SendOnly(const WebCall* call, WebFields fields);
    Task<std::optional<JsonObject>> SendCall(const WebCall* call, WebFields fields);
    std::shared_ptr<WebRequest> Make(const WebCall& call, const WebFields& fields);

    WebClient& _client;
    const ServerSettings& _settings;
    QString _token;
    int _player = 0; // grows with each log-out

public:
    Lifetime lifetime;
};
