#include "sdk/telemetry/TrackServiceJson.h"

#include "sdk/core/threading/TimeUtil.h"
#include "sdk/core/util/Preconditions.h"
#include "sdk/platform/service/PbrError.h"

#include <QUuid>

namespace {

constexpr int32_t failure = 400; // codes from here on

void AppendMember(QByteArray& to, const char* key, const QString& text) {
    (to += ",\"") += key;
    to += "\":";
    text.isNull() ? void(to += "null") : Json::AppendText(to, text);
}

void AppendRecord(QByteArray& to, const TrackRecord& record) {
    (to += '{') += record.Data;
    const bool isSemiStructured = record.StructureType == EventStructureType::SemiStructured;
    if (!isSemiStructured)
        AppendMember(to, "telvoEvent",
                     record.EventVersion.isEmpty() ? record.EventName : record.EventName + '.' + record.EventVersion);
    if (record.StructureType != EventStructureType::Structured) {
        AppendMember(to, "eventNamespace", record.EventNamespace);
        const QString ownName = record.EventName.section('.', 1);
        if (isSemiStructured)
            AppendMember(to, "eventName", record.EventName);
        else if (!ownName.trimmed().isEmpty() && !ownName.contains('.'))
            AppendMember(to, "eventName", ownName);
    }
    (to += ",\"index\":") += QByteArray::number(record.BatchIndex);
    if (record.IsHeartbeat)
        (to += ",\"phylum\":") += QByteArray::number(static_cast<qlonglong>(TimeUtil::CurrentMilliseconds()));
    to += '}';
}

// An expired token is nobody's fault; the next login brings another one. A wall in front of the service, a slow
// connection, too much traffic and a failing server pass.
TrackOutcome OutcomeOf(const std::optional<WebResponse>& response) {
    const HtmlStatus status = response ? response->HtmlStatus() : HtmlStatus::Undefined;
    if (!response || response->Status < failure || response->Status >= 500 || status == HtmlStatus::RequestTimeout
        || status == HtmlStatus::TooManyRequests)
        return TrackOutcome::Retry;
    if (status != HtmlStatus::Forbidden)
        return TrackOutcome::GivenUp;
    switch (PbrErrorUtils::GetPbrError(*response)) {
    case PbrError::AuthExpired:
    case PbrError::AuthInvalidated:
    case PbrError::NetworkTokenInvalid:
        return TrackOutcome::RetryWithNewSession;
    default:
        return TrackOutcome::Retry;
    }
}

// Records are named only below a group that was taken.
void ReadGroup(const JsonObject& group, bool isBatchOfCalls, std::vector<TrackRefusal>& refusals) {
    TrackRefusal refusal{
        group.GetOrThrow<QString>("batchUuid"), {}, group.GetInt("errorCode"), group.GetString("errorMsg")};
    const int32_t code = group.GetInt("httpCode");
    if (isBatchOfCalls ? code != 200 : code >= failure)
        refusals.push_back(refusal);
    if (code != 200)
        return;
    for (const JsonObject& record : group.GetListOf<JsonObject>("records")) {
        refusal.Index = record.GetOrThrow<int32_t>("index");
        refusal.ErrorCode = record.GetInt("errorCode");
        refusal.ErrorMsg = record.GetString("errorMsg");
        refusal.EventHasBeenLogged = record.GetInt("httpCode") < failure;
        refusals.push_back(refusal);
    }
}

} // namespace

// Records of one group stand together, in the order in which the groups first occur. Those of no group make one.
QByteArray TrackServiceJson::EventsBody(std::vector<TrackRecord> records) const {
    const QString ownGroup = QUuid::createUuid().toString(QUuid::WithoutBraces);
    int32_t ownIndex = 0;
    std::vector<std::pair<QString, QByteArray>> groups;
    for (TrackRecord& record : records) {
        if (record.BatchUuid.isEmpty() || record.BatchIndex < 0) {
            record.BatchUuid = ownGroup;
            record.BatchIndex = ownIndex++;
        }
        auto group = std::ranges::find(groups, record.BatchUuid, &std::pair<QString, QByteArray>::first);
        if (group == groups.end())
            group = groups.insert(groups.end(), {record.BatchUuid, {}});
        else
            group->second += ',';
        AppendRecord(group->second, record);
    }
    QByteArray body = "{\"batches\":[";
    for (const auto& [uuid, content] : groups) {
        if (!body.endsWith('['))
            body += ',';
        body += "{\"batchUuid\":";
        Json::AppendText(body, uuid);
        ((body += ",\"records\":[") += content) += "]}";
    }
    return body += "]," + Json::Serialize(StandardMembers()).sliced(1);
}

bool TrackServiceJson::IsPlayerKnown() const {
    const auto session = _client.Session();
    return Preconditions::True(session && (session->PlayerId() || _playerNames == StandardProps::Draft4),
                               "serviceClient.Session");
}

JsonObject TrackServiceJson::StandardMembers() const {
    const auto session = _client.Session();
    const bool isOld = _playerNames == StandardProps::Draft4; // the old service knows users, no players
    const Snid network = isOld                                ? session->Snid()
                         : _playerNames == StandardProps::Qis ? Snid::QisGameAccount
                                                              : Snid::Corvane;
    JsonObject members{
        {"overrideSnid", QString::number(static_cast<int32_t>(network))},
        {isOld ? "xid" : "playerId", isOld ? session->Xid().ToString() : session->PlayerId()->ToString()},
        {"clientId", QString::number(static_cast<int32_t>(_device.ClientId))}};
    if (appLoadId)
        members["appLoadId"] = QString::number(*appLoadId);
    return members;
}

Task<TrackAnswer> TrackServiceJson::Send(QString path, std::vector<TrackRecord> records) {
    if (!IsPlayerKnown())
        co_return {TrackOutcome::RetryWithNewSession, "Failed to write standard properties to service request"};
    const size_t count = records.size();
    const QByteArray body = EventsBody(std::move(records));
    const auto answer =
        co_await _client.RequestString({.Uri = "track/" + path,
                                        .Method = WebMethod::Post,
                                        .Json = body,
                                        .LoggedAs = StringUtil::Format("{0} records, {1} bytes", count, body.size())});
    if (!answer.IsSuccessful())
        co_return {OutcomeOf(answer.Response), answer.Info().Message()};
    co_return Read(answer.Value().toUtf8(), path == "logBatch");
}

// What is no object is not from the service: a hotel's network sends its own page, and a proxy a line of text.
TrackAnswer TrackServiceJson::Read(const QByteArray& answer, bool isBatchOfCalls) {
    const JsonValue value = Json::Deserialize(answer);
    const auto* object = value.As<JsonObject>();
    if (!object)
        return {TrackOutcome::Retry, "The answer is not from the service"};
    TrackAnswer result;
    try {
        object->GetOrThrow<int32_t>("batches");
        for (const JsonObject& group : object->GetListOf<JsonObject>("batchResults"))
            ReadGroup(group, isBatchOfCalls, result.Refusals);
    } catch (const std::runtime_error& error) {
        return {TrackOutcome::GivenUp, error.what()};
    }
    return result;
}
