#pragma once

#include "sdk/core/Record.h"
#include "sdk/core/json/Json.h"
#include "standin/game/ServerTable.h"
#include "standin/web/HttpServer.h"

class GameServer;

constexpr int64_t oneMinute = 60;
constexpr int64_t oneHour = 60 * oneMinute;
constexpr int64_t oneDay = 24 * oneHour;

template <Record Answer> JsonObject AsJson(const Answer& answer) {
    return Json::Object(RecordCodec<Answer>::Text(answer));
}

// A word for a feature behind `./play`, such as `--event wheel:ending`.
struct DeskWord {
    QString Option; // "event"
    QString Word; // "wheel:coming|ending|none", "chips:NUMBER", "pack" for one without a value, "" for the option alone
    QString Meaning;

    QString Name() const { return Word.section(':', 0, 0); }
    bool Allows(const QString& value) const;
};

// One feature's part of the maker's servers: of the game server, the web service and the platform. A desk overrides and
// answers what it needs; its fixed answers stand in its file. A header in `desks/` with a class that derives from this
// one is enough: the servers find it by themselves. It may declare `static std::vector<DeskWord> Words()`.
class Desk {
public:
    explicit Desk(GameServer& server);
    Desk(const Desk&) = delete;
    Desk& operator=(const Desk&) = delete;
    virtual ~Desk() = default;

    // The game server. The first desk that knows a request answers it.
    virtual bool Handle(Session& /*session*/, const Envelope& /*request*/) { return false; }
    virtual void OnLogin(Account& /*account*/, LoginResponse& /*answer*/) {} // its part, before it goes out
    virtual void OnCame(Session& /*session*/) {}                             // whose player has just got that answer
    virtual void OnReturn(Session& /*session*/, const ServerTable& /*table*/) {} // to a running game
    virtual void OnLeft(Session& /*session*/) {}
    virtual void OnGameStarted(const ServerTable& /*table*/, const std::vector<Account*>& /*players*/) {}
    virtual void OnGameOver(const ServerTable& /*table*/, const std::vector<GameResultPlayer>& /*players*/) {}

    // The web service.
    using WebAnswer = std::function<JsonObject(Account& account, const HttpRequest& request)>;
    virtual void OnWebLogin(Account& /*account*/, JsonObject& /*answer*/) {} // its part, before it goes out
    const WebAnswer* AnswerTo(const QString& path) const;

    // What the game reports to the platform, as it came. The first desk that knows the address answers.
    virtual std::optional<HttpResponse> HandleReport(const HttpRequest& /*request*/, const QByteArray& /*body*/) {
        return std::nullopt;
    }

protected:
    void Answer(const QString& path, WebAnswer answer) { _web[path] = std::move(answer); } // without an id at its end

    // What a desk keeps for a player lies with the player's account, and is there after the next start:
    //
    //     const auto chest = Load<ChestRecord>(account);
    template <Record T> T Load(const Account& account) const {
        return RecordCodec<T>::Unpack(account.KeptBy(Name())).value_or(T());
    }
    template <Record T> void Keep(Account& account, const T& record) const {
        account.Keep(Name(), RecordCodec<T>::Pack(record));
    }

    // What was said of the desk behind `./play`: an empty text for a word without a value, nothing if it was not said.
    std::optional<QString> Said(const char* option, const char* word) const;

    GameServer& _server;
    AccountStore& _accounts;
    std::mt19937& _random;

private:
    QString Name() const;

    std::map<QString, WebAnswer> _web;

public:
    Lifetime lifetime;
};

std::vector<std::unique_ptr<Desk>> MakeDesks(GameServer& server); // written by CMake from the folder
std::vector<DeskWord> WordsOfDesks();
// Keeps "level:8,chips:500000" for the option "player". Returns the first word that no desk knows, or nothing.
QString SayToDesks(StandinSettings& settings, const QString& option, const QString& words);
