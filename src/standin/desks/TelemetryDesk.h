#pragma once

#include "standin/Desk.h"
#include "standin/platform/SessionBook.h"

#include <deque>
#include <set>

// The maker's telemetry: it takes what a client reports, refuses what it does not understand, and knows what got lost
// on the way, also over several runs of the game.
class TelemetryDesk : public Desk {
public:
    explicit TelemetryDesk(GameServer& server);
    ~TelemetryDesk() override; // tells the sum of it, if it was asked to

    static std::vector<DeskWord> Words();

    void OnWebLogin(Account& account, JsonObject& answer) override;
    std::optional<HttpResponse> HandleReport(const HttpRequest& request, const QByteArray& body) override;

    int32_t Lost() const;                     // records between others that have arrived
    std::vector<int64_t> Unannounced() const; // loads that no record has begun

    Event<const JsonObject&> recordArrived;
    std::deque<JsonObject> records;        // the latest
    std::map<QString, int> counts;         // by what was counted or associated, else by name; of all runs
    std::vector<HttpResponse> nextAnswers; // of a test, before it goes on as usual
    int32_t arrived = 0;
    int32_t repeated = 0;
    int32_t refused = 0;
    int32_t expired = 0; // requests whose token is not that of the player
    SessionBook sessions;

private:
    struct Taken {
        QString Uuid;
        int32_t Index = 0;
        int64_t LoadId = 0;
        QString Counter;
        QString Session; // what a record says of a session
    };

    static std::optional<HttpResponse> AnswerAtOnce(const QString& call, const QByteArray& body);
    std::optional<HttpResponse> Fault();
    bool IsLoggedIn(const HttpRequest& request, const JsonObject& query) const;
    static QString FaultOfRequest(const HttpRequest& request, const QByteArray& body, const JsonObject& query);
    JsonObject Take(const JsonObject& query);
    void Keep(const JsonObject& record);
    void Note(const Taken& taken);
    void Write(const std::vector<Taken>& taken) const;
    void Print(const JsonObject& record, const QString& fault) const;

    const bool _isTelling;
    const QString _path;
    std::map<QString, std::set<int32_t>> _groups; // by uuid, the indexes that have arrived
    std::map<int64_t, bool> _loads;               // whether they were announced
    std::map<QString, int64_t> _players;          // by their tokens
    int _requests = 0;
};
