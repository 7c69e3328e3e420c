// What asks the service at once, without a queue: legacy calls one by one, keys of messages, and lookups. The game
// itself reports through `BatchedTrackService`.

#include "sdk/telemetry/TrackServiceJson.h"

#include "sdk/core/util/MultiPreconditions.h"

namespace {

constexpr auto unexpected = "Unexpected response.";

// Most calls bear the members of all requests. Messages name both ends of their way, and keys only who asks for them.
QStringList IdentitiesOf(const QString& kind) {
    static const std::map<QString, const char*> identities{
        {"messageSendKey", "clientId fromPrimarySn fromPrimaryXid overrideSnid"},
        {"message", "fromPlayerId xid clientId overrideSnid fromPrimarySn fromPrimaryXid"},
        {"messageClickSendKey", "standard targetPrimarySn targetPrimaryXid"},
        {"messageClick", "targetPlayerId overrideSnid xid clientId targetPrimarySn targetPrimaryXid"},
        {"sendKey", "xid clientId"}};
    const auto own = identities.find(kind);
    return QString(own == identities.end() ? "standard" : own->second).split(' ');
}

// Without these a call is not even counted.
bool HasWhatItNeeds(const ServiceClientBase& client, const QString& kind, const TrackRecord& call) {
    MultiPreconditions checks;
    if (kind.startsWith("message"))
        checks.True(client.HasUserAuth(), "serviceClient.HasUserAuth");
    if (kind == "auth" || kind == "socialNetworkTransition")
        checks.NotNull(client.Session(), "serviceClient.Session");
    for (const char* needed : {"authFlow", "sessionId"})
        checks.True(kind != "auth" || call.Members().Contains(needed), needed);
    return checks.IsSuccessful();
}

std::optional<bool> FlagIn(const JsonValue& value) {
    if (const auto* flag = value.As<bool>())
        return *flag;
    const auto* text = value.As<QString>(); // a number is none, also 1
    return text ? StringUtil::TryParseInvariant<bool>(*text) : std::nullopt;
}

} // namespace

// The caller of a message may know better than the session who sends and who gets it.
JsonObject TrackServiceJson::Framed(JsonObject body, const QString& kind) const {
    const auto session = _client.Session();
    const QString player = session->PlayerId() ? session->PlayerId()->ToString() : session->Xid().ToString();
    const std::map<QString, JsonValue> values{{"overrideSnid", QString::number(static_cast<int32_t>(Snid::Corvane))},
                                              {"clientId", QString::number(static_cast<int32_t>(_device.ClientId))},
                                              {"fromPlayerId", player},
                                              {"targetPlayerId", player},
                                              {"xid", player},
                                              {"fromPrimarySn", static_cast<int64_t>(session->Snid())},
                                              {"targetPrimarySn", static_cast<int64_t>(session->Snid())},
                                              {"fromPrimaryXid", session->Xid().Value},
                                              {"targetPrimaryXid", session->Xid().Value}};
    JsonObject frame;
    for (const QString& identity : IdentitiesOf(kind)) {
        if (identity == "standard")
            frame = StandardMembers();
        else
            frame[identity] = values.at(identity);
    }
    if (appLoadId)
        frame["appLoadId"] = QString::number(*appLoadId);
    for (const JsonMember& member : frame.Members()) {
        if (!body.Contains(member.Name))
            body[member.Name] = member.Value;
    }
    return body;
}

Task<Result<QString, QString>> TrackServiceJson::Ask(QString path, JsonObject body, size_t count) {
    const QByteArray json = Json::Serialize(body);
    const auto answer =
        co_await _client.RequestString({.Uri = "track/" + path,
                                        .Method = WebMethod::Post,
                                        .Json = json,
                                        .LoggedAs = StringUtil::Format("{0} records, {1} bytes", count, json.size())});
    if (!answer.IsSuccessful())
        co_return Result<QString, QString>::Failure(answer.Info().Error(), answer.Info().Message());
    co_return Result<QString, QString>::Success(answer.Value());
}

Task<Result<>> TrackServiceJson::PostCall(QString kind, TrackRecord call) {
    const auto refused = Result<>::Failure("PreconditionFailed", "Precondition failed");
    if (!HasWhatItNeeds(_client, kind, call))
        co_return refused;
    OnCallGenerated.Raise(kind);
    if (!call.IsValid())
        co_return refused;
    if (IdentitiesOf(kind).contains("standard") && !IsPlayerKnown())
        co_return Result<>::Failure("NoSession", "serviceClient.Session must be set");
    const QString path = "log" + kind.left(1).toUpper() + kind.mid(1);
    const auto answer = co_await Ask(path, Framed(call.Members(), kind), 1);
    if (!answer.IsSuccessful())
        co_return answer;
    if (answer.Value() != "true")
        co_return Result<>::Failure(answer.Value(), "Server returned unrecognized data for track call.");
    co_return Result<>::Success();
}

Task<Result<QString, std::vector<bool>>> TrackServiceJson::LogMulti(std::vector<TrackRecord> calls) {
    JsonList data;
    for (const TrackRecord& call : calls) {
        OnCallGenerated.Raise(call.EventName);
        JsonObject members = call.Members();
        members["telvoEvent"] = call.EventName;
        data.push_back(members);
    }
    return AskForFlags("logMulti", {{"data", data}}, calls.size());
}

Task<Result<QString, std::vector<bool>>> TrackServiceJson::LogMultiCount(std::vector<TrackRecord> counts) {
    JsonList logs;
    for (const TrackRecord& count : counts) {
        OnCallGenerated.Raise("count");
        logs.push_back(count.Members());
    }
    return AskForFlags("logMultiCount", {{"logs", logs}}, counts.size());
}

Task<Result<QString, std::vector<bool>>> TrackServiceJson::AskForFlags(QString path, JsonObject body, size_t count) {
    using Flags = Result<QString, std::vector<bool>>;
    if (!IsPlayerKnown())
        co_return Flags::Failure("NoSession", "serviceClient.Session must be set");
    const auto answer = co_await Ask(path, Framed(body, ""), count);
    if (!answer.IsSuccessful())
        co_return Flags::Failure(answer.Error(), answer.Info().Message());
    const JsonValue value = Json::Deserialize(answer.Value().toUtf8());
    const auto* list = value.As<JsonList>();
    if (!list || std::ranges::any_of(*list, &JsonValue::IsNull))
        co_return Flags::Failure(unexpected, unexpected);
    std::vector<bool> flags;
    for (const JsonValue& flag : *list)
        flags.push_back(FlagIn(flag).value_or(false));
    co_return Flags::Success(flags);
}

Task<Result<QString, QString>> TrackServiceJson::AskForKey(QString path, TrackMembers members) {
    using Key = Result<QString, QString>;
    if (!members.IsValid() || !Preconditions::NotNull(_client.Session(), "serviceClient.Session"))
        co_return Key::Failure("PreconditionFailed", "Precondition failed");
    const auto answer = co_await Ask(path, Framed(members.Object(), "sendKey"), 1);
    const bool isFlag = answer.IsSuccessful() && StringUtil::TryParseInvariant<bool>(answer.Value());
    co_return isFlag ? Key::Success({}) : answer; // no key was made
}

Task<Result<QString, AnalyticsFlow>> TrackServiceJson::GetAnalyticsFlow(QString appId, bool withSandbox) {
    using Flow = Result<QString, AnalyticsFlow>;
    if (!Preconditions::NotNull(_client.Session(), "serviceClient.Session"))
        co_return Flow::Failure("PreconditionFailed", "Precondition failed");
    const auto answer =
        co_await Ask(withSandbox ? "getSandboxAndAnalyticsFlow" : "getAnalyticsFlow", {{"appId", appId}}, 0);
    if (!answer.IsSuccessful())
        co_return Flow::Failure(answer.Error(), answer.Info().Message());
    const JsonValue value = Json::Deserialize(answer.Value().toUtf8());
    const auto* object = value.As<JsonObject>();
    if (!object)
        co_return Flow::Failure(unexpected, unexpected);
    const JsonObject& data = object->GetObject("data");
    const JsonValue* isSandbox = data.Find("isSandbox");
    co_return Flow::Success({data.GetString("analyticsFlow"), isSandbox && FlagIn(*isSandbox).value_or(false)});
}
