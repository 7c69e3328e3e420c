#include "sdk/analytics/YarbService.h"

#include "sdk/platform/service/ServicesPreconditions.h"

namespace {

using Answer = ServiceClientResult<JsonObject>;

// "InvalidPayload" is INVALID_PAYLOAD.
QString ErrorText(std::string_view name) {
    QString text;
    for (const char letter : name) {
        if (letter >= 'A' && letter <= 'Z' && !text.isEmpty())
            text += '_';
        text += QChar::fromLatin1(letter).toUpper();
    }
    return text;
}

template <class Error> std::optional<Error> ErrorOf(const QString& text) {
    for (const EnumName& each : EnumNames(Error())) {
        if (ErrorText(each.name) == text.toUpper())
            return static_cast<Error>(each.value);
    }
    return std::nullopt;
}

// What the service says of a failure in the body of an answer.
template <class Outcome, class Error> Outcome Refusal(const JsonObject& error) {
    const auto message = error.GetOrThrow<QString>("message");
    const auto value = ErrorOf<Error>(error.GetOrThrow<QString>("code"));
    return value ? Outcome::Failure(*value, message)
                 : Outcome::Failure(Error::Unknown, "Exception parsing error code.");
}

template <class Outcome> Outcome Failure(const Answer& answer) {
    if (!answer.Response)
        return Outcome::Failure(YarbServiceError::ImplementationError, "No response.", {}, &answer.Info());
    const QString message = answer.Response->GetHeader("ERROR-MESSAGE");
    const QString said = answer.Response->GetHeader("ERROR-CATEGORY") + '|' + message;
    for (const EnumName& each : EnumNames(YarbServiceError())) {
        if (said.contains(ErrorText(each.name)))
            return Outcome::Failure(static_cast<YarbServiceError>(each.value), message);
    }
    if (answer.IsNetworkConnectionProblemOrInternetIsUnreachable() || said == "|")
        return Outcome::Failure(YarbServiceError::ImplementationError, answer.Info().Message(), {}, &answer.Info());
    return Outcome::Failure(YarbServiceError::Unknown, message);
}

// What stands in "data", by experiment.
template <class Outcome, class Read> Outcome Extract(const Answer& answer, Read read) {
    if (!answer.IsSuccessful())
        return Failure<Outcome>(answer);
    const JsonObject& body = answer.Value();
    try {
        if (const JsonObject& error = body.GetObject("error"); !error.IsEmpty())
            return Refusal<Outcome, YarbServiceError>(error);
        std::decay_t<decltype(std::declval<Outcome>().Value())> entries;
        for (const JsonValue& each : body.GetOrThrow<JsonList>("data")) {
            if (const auto* entry = each.As<JsonObject>())
                entries.insert_or_assign(entry->GetOrThrow<QString>("experiment"), read(*entry));
        }
        return Outcome::Success(std::move(entries));
    } catch (const std::exception&) {
        return Outcome::Failure(YarbServiceError::Unknown, "Unexpected response.", std::current_exception());
    }
}

YarbAssignmentResult ReadAssignment(const JsonObject& entry) {
    if (const JsonObject& error = entry.GetObject("error"); !error.IsEmpty())
        return Refusal<YarbAssignmentResult, AssignmentError>(error);
    YarbAssignment assignment{entry.GetOrThrow<QString>("experiment"),
                              entry.GetOrThrow<QString>("variant"),
                              {},
                              entry.Get<QString>("eventPayload")};
    if (assignment.Experiment.isEmpty() || assignment.Variant.isEmpty()
        || (assignment.Payload && assignment.Payload->isEmpty()))
        return YarbAssignmentResult::Success({}); // who asks finds no variables
    const JsonValue* variables = entry.Find("variables");
    assignment.HasVariables = variables && variables->As<JsonObject>();
    for (const JsonMember& variable : entry.GetObject("variables").Members()) {
        if (const auto text = variable.Value.IsNull() ? std::nullopt : variable.Value.To<QString>())
            assignment.Variables[variable.Name] = *text;
    }
    return YarbAssignmentResult::Success(std::move(assignment));
}

Result<LogEventError> ReadLoggedEvent(const JsonObject& entry) {
    if (entry.GetOrThrow<bool>("success"))
        return Result<LogEventError>::Success();
    return Result<LogEventError>::Failure(
        ErrorOf<LogEventError>(entry.GetOrThrow<QString>("error")).value_or(LogEventError::Unknown));
}

JsonObject ToJson(const std::map<QString, QString>& texts) {
    JsonObject object;
    for (const auto& [name, text] : texts)
        object[name] = text;
    return object;
}

} // namespace

JsonObject YarbService::Body(const QString& appId, const std::optional<Xid>& user) const {
    return {{"appId", appId.isEmpty() ? _client.Settings().CorvaneAppId : appId},
            {"clientId", static_cast<int32_t>(_device.ClientId)},
            {"debug", false},
            {"xid", (user ? *user : _client.Session()->Xid()).ToString()}};
}

Task<AssignmentsResult> YarbService::Assignments(YarbQuery query) {
    if (const auto isFine = ServicesPreconditions::HasUserOrInternalAuth(&_client, query.User); !isFine)
        co_return AssignmentsResult::Failure(YarbServiceError::InternalError, isFine.ErrorMessage());
    JsonList assignments;
    for (const QString& experiment : query.Experiments) {
        if (Preconditions::NotNullOrEmpty(experiment, "!string.IsNullOrEmpty(experiment)"))
            assignments.push_back(JsonObject{{"experiment", experiment}});
    }
    JsonObject body = Body(query.AppId, query.User);
    body["assignments"] = assignments;
    body["environment"] = NameOf(query.Environment).toLower();
    body["includeGamewideExperiments"] = query.IncludeGamewideExperiments;
    body["attributes"] = ToJson(query.Attributes);
    if (query.Snid)
        body["snId"] = static_cast<int32_t>(*query.Snid);
    if (!query.UserId.isEmpty())
        body["userId"] = query.UserId;
    if (!query.ClientIp.isEmpty())
        body["client-ip"] = query.ClientIp;
    const Answer answer =
        co_await _client.RequestJson({"optimize/v3/assignments", WebMethod::Post, Json::Serialize(body)});
    co_return Extract<AssignmentsResult>(answer, &ReadAssignment);
}

Task<LogEventsResult> YarbService::LogEvents(std::vector<YarbEvent> events, YarbEnvironment environment,
                                             std::optional<Xid> user, QString clientIp) {
    if (const auto isFine = ServicesPreconditions::HasUserOrInternalAuth(&_client, user); !isFine)
        co_return LogEventsResult::Failure(YarbServiceError::InternalError, isFine.ErrorMessage());
    JsonList list;
    for (const YarbEvent& event : events)
        list.push_back(JsonObject{{"experiment", event.Experiment},
                                  {"type", NameOf(event.Type).toLower()},
                                  {"eventPayload", event.Payload},
                                  {"attributes", ToJson(event.Attributes)}});
    JsonObject body = Body({}, user);
    body["environment"] = NameOf(environment).toLower();
    body["events"] = list;
    if (!clientIp.isEmpty())
        body["client-ip"] = clientIp;
    const Answer answer = co_await _client.RequestJson({"optimize/v3/events", WebMethod::Post, Json::Serialize(body)});
    co_return Extract<LogEventsResult>(answer, &ReadLoggedEvent);
}
