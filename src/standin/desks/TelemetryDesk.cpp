#include "standin/desks/TelemetryDesk.h"

#include "sdk/core/json/Json.h"
#include "standin/game/GameServer.h"
#include "standin/platform/TelemetryJudge.h"

#include <QFile>

#include <cstdio>

namespace {

constexpr size_t mostRecords = 1000; // a long evening of play sends more
constexpr auto onlyThePlayer = QFile::ReadOwner | QFile::WriteOwner;

constexpr auto hotelPage = "<html><body>Welcome to our hotel! Please accept the terms of our network.</body></html>";

QString CounterOf(const JsonObject& record) {
    const QString name = record.GetString("telvoEvent", record.GetString("eventName"));
    return record.GetString("counter", name == "associate" ? record.GetString("attribute") : name);
}

QString HeaderOf(const HttpRequest& request, const char* name) {
    const auto found = request.headers.find(name);
    return found == request.headers.end() ? QString() : QString::fromUtf8(found->second);
}

bool IsAnnouncement(const QString& counter) { return counter == "cold_app_load_id" || counter == "warm_app_load_id"; }

} // namespace

std::vector<DeskWord> TelemetryDesk::Words() {
    return {{"telemetry", "", "Prints each report of the game as it arrives, and at the end what came of them."},
            {"fault", "badtelemetry", "the service for reports fails in all its ways, one after another"}};
}

TelemetryDesk::TelemetryDesk(GameServer& server)
    : Desk(server),
      _isTelling(Said("telemetry", "").has_value()),
      _path(_isTelling ? _accounts.PathBeside("telemetry") : QString()) {
    QFile file(_path);
    if (_path.isEmpty() || !file.open(QFile::ReadOnly))
        return;
    file.setPermissions(onlyThePlayer); // it may be older than this rule
    for (const QString& line : QString::fromUtf8(file.readAll()).split('\n')) {
        const QStringList fields = line.split(' ');
        if (fields.size() >= 4)
            Note({fields[0], fields[1].toInt(), fields[2].toLongLong(), fields[3], fields.mid(4).join(' ')});
    }
    repeated = 0;
}

TelemetryDesk::~TelemetryDesk() {
    if (!_isTelling)
        return;
    std::printf("Telemetry: %d arrived, %d of them again, %d refused, %d missing so far\n", arrived, repeated, refused,
                Lost());
    for (const int64_t load : Unannounced())
        std::printf("  the load %lld was never announced\n", static_cast<long long>(load));
    const auto starts = counts.find("cold_app_load_id");
    const int continued = (starts == counts.end() ? 0 : starts->second) - static_cast<int>(sessions.Sessions());
    std::printf("%zu sessions: %d times one went on after a restart, %zu have ended after %lld seconds in all\n",
                sessions.Sessions(), std::max(continued, 0), sessions.Ended(),
                static_cast<long long>(sessions.SecondsOfEnded()));
    for (const QString& fault : sessions.Faults())
        std::printf("  %s\n", qUtf8Printable(fault));
    for (const auto& [counter, count] : counts)
        std::printf("%6d  %s\n", count, qUtf8Printable(counter));
    std::fflush(stdout);
}

void TelemetryDesk::OnWebLogin(Account&, JsonObject& answer) {
    const JsonObject& platform = answer.GetObject("corvane");
    _players[platform.GetString("xtoken")] = platform.GetLong("xid");
}

// What is asked without a queue.
std::optional<HttpResponse> TelemetryDesk::AnswerAtOnce(const QString& call, const QByteArray& body) {
    if (call.startsWith("logMulti")) {
        const JsonValue value = Json::Deserialize(body);
        const auto* query = value.As<JsonObject>();
        const size_t calls = query ? query->GetList("data").size() + query->GetList("logs").size() : 0;
        return HttpResponse{200, Json::Serialize(JsonList(calls, true))};
    }
    if (call.startsWith("log"))
        return HttpResponse{200, "true"};
    if (call.endsWith("SendKey"))
        return HttpResponse{200, "key"};
    if (call.endsWith("AnalyticsFlow"))
        return HttpResponse{200, R"({"data":{"analyticsFlow":"a","isSandbox":false}})"};
    return std::nullopt;
}

std::optional<HttpResponse> TelemetryDesk::HandleReport(const HttpRequest& request, const QByteArray& body) {
    if (!request.path.endsWith("track/events") && !request.path.endsWith("track/logBatch"))
        return AnswerAtOnce(request.path.section("track/", 1), body);
    if (const auto fault = Fault())
        return fault;
    const JsonValue value = Json::Deserialize(body);
    const auto* query = value.As<JsonObject>();
    if (query && !IsLoggedIn(request, *query)) { // no fault of the reports: they come again after the next login
        ++expired;
        return HttpResponse{.status = 403, .errorCategory = "pbr.auth.expired"};
    }
    const QString fault = query ? FaultOfRequest(request, body, *query) : "The request cannot be read";
    if (fault.isEmpty())
        return HttpResponse{200, Json::Serialize(Take(*query))};
    ++refused;
    if (_isTelling)
        std::printf("! a request was refused: %s\n", qUtf8Printable(fault));
    return HttpResponse{400, fault.toUtf8()};
}

// A round of answers, of which the last two are the service's own.
std::optional<HttpResponse> TelemetryDesk::Fault() {
    if (!nextAnswers.empty()) {
        const HttpResponse next = nextAnswers.front();
        nextAnswers.erase(nextAnswers.begin());
        return next;
    }
    if (!Said("fault", "badtelemetry"))
        return std::nullopt;
    const std::vector<HttpResponse> answers{
        {503}, {500}, {429}, {200, hotelPage, "text/html"}, {HttpResponse::NoAnswer}};
    const size_t place = static_cast<size_t>(_requests++) % (answers.size() + 2);
    return place < answers.size() ? std::optional(answers[place]) : std::nullopt;
}

bool TelemetryDesk::IsLoggedIn(const HttpRequest& request, const JsonObject& query) const {
    const auto player = _players.find(HeaderOf(request, "authorization").section(' ', 1));
    return player != _players.end() && player->second == query.GetLong("playerId");
}

QString TelemetryDesk::FaultOfRequest(const HttpRequest& request, const QByteArray& body, const JsonObject& query) {
    const auto header = [&](const char* name) { return HeaderOf(request, name); };
    if (header("app-id") != "1" || header("client-id") != query.GetString("clientId")
        || query.GetString("overrideSnid") != "18")
        return "The request names another application";
    if (header("xt-app-load-id").toLongLong() != (query.GetLong("appLoadId") & ~int64_t{1}))
        return "The request names another load of the game";
    return TelemetryJudge::HasRepeatedMembers(body, query) ? "A member stands there twice" : "";
}

JsonObject TelemetryDesk::Take(const JsonObject& query) {
    // In every second good answer of a bad service one record is refused, however good it is.
    bool isUnfair = Said("fault", "badtelemetry") && _requests % 7 == 6;
    std::vector<Taken> taken;
    JsonList groups;
    for (const JsonObject& group : query.GetListOf<JsonObject>("batches")) {
        const QString uuid = group.GetString("batchUuid");
        JsonList faulty;
        for (const JsonObject& record : group.GetListOf<JsonObject>("records")) {
            const int32_t index = record.GetInt("index", -1);
            QString fault = TelemetryJudge::FaultOf(record);
            if (fault.isEmpty() && (uuid.isEmpty() || index < 0 || index >= TelemetryJudge::MostInGroup(record)))
                fault = "It stands in no group";
            if (fault.isEmpty() && std::exchange(isUnfair, false))
                fault = "The service is in a bad mood";
            ++arrived;
            Print(record, fault);
            taken.push_back({uuid, index, record.GetLong("appLoadId"), CounterOf(record), SessionBook::LineOf(record)});
            Keep(record);
            if (fault.isEmpty())
                continue;
            ++refused;
            faulty.push_back(JsonObject{{"index", index}, {"httpCode", 400}, {"errorCode", 1}, {"errorMsg", fault}});
        }
        if (!faulty.empty())
            groups.push_back(JsonObject{{"batchUuid", uuid}, {"httpCode", 200}, {"records", faulty}});
    }
    Write(taken);
    for (const Taken& each : taken)
        Note(each);
    JsonObject answer{{"batches", 1}};
    if (!groups.empty())
        answer["batchResults"] = groups;
    return answer;
}

void TelemetryDesk::Keep(const JsonObject& record) {
    if (records.size() == mostRecords)
        records.pop_front();
    records.push_back(record);
    recordArrived.Raise(record);
}

// Before the client hears of it: both are killed together.
void TelemetryDesk::Write(const std::vector<Taken>& taken) const {
    QFile file(_path);
    if (_path.isEmpty() || !file.open(QFile::Append | QFile::Unbuffered, onlyThePlayer))
        return;
    QByteArray lines;
    for (const Taken& each : taken)
        lines += QStringList{each.Uuid, QString::number(each.Index), QString::number(each.LoadId),
                             QString(each.Counter).replace(' ', '_'), each.Session}
                     .join(' ')
                     .toUtf8()
                 + '\n';
    file.write(lines);
}

void TelemetryDesk::Note(const Taken& taken) {
    _loads[taken.LoadId] |= IsAnnouncement(taken.Counter);
    if (!_groups[taken.Uuid].insert(taken.Index).second) {
        ++repeated;
        return;
    }
    ++counts[taken.Counter];
    sessions.Note(taken.Session, taken.Uuid, taken.Index);
}

int32_t TelemetryDesk::Lost() const {
    int32_t lost = 0;
    for (const auto& [uuid, indexes] : _groups)
        lost += *indexes.rbegin() + 1 - static_cast<int32_t>(indexes.size());
    return lost;
}

std::vector<int64_t> TelemetryDesk::Unannounced() const {
    std::vector<int64_t> loads;
    for (const auto& [load, isAnnounced] : _loads) {
        if (!isAnnounced)
            loads.push_back(load);
    }
    return loads;
}

void TelemetryDesk::Print(const JsonObject& record, const QString& fault) const {
    if (!_isTelling)
        return;
    QStringList texts;
    for (const auto& [key, value] : record.Members()) {
        if (key != "index" && key != "telvoEvent" && key != "appLoadId" && key != "clientDeviceTs")
            texts += key + '=' + value.To<QString>().value_or(QString::fromUtf8(Json::Serialize(value)));
    }
    std::printf("%s%s #%d  %s%s\n", fault.isEmpty() ? "" : "! ", qUtf8Printable(record.GetString("telvoEvent")),
                record.GetInt("index"), qUtf8Printable(texts.join(' ')),
                fault.isEmpty() ? "" : qUtf8Printable("  refused: " + fault));
    std::fflush(stdout);
}
