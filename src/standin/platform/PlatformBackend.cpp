#include "standin/platform/PlatformBackend.h"

#include "sdk/core/json/Json.h"
#include "sdk/core/util/Gzip.h"

HttpResponse PlatformBackend::Handle(const HttpRequest& request, const std::vector<std::unique_ptr<Desk>>& desks) {
    const auto header = [&](const char* name) {
        const auto value = request.headers.find(name);
        return value == request.headers.end() ? QByteArray() : value->second;
    };
    if (!header("authorization").startsWith("token "))
        return {403};
    const QByteArray body = header("content-encoding") == "gzip" ? Gunzip(request.body).value_or("") : request.body;
    if (IsReport(request.path)) {
        for (const auto& desk : desks) {
            if (const auto answer = desk->HandleReport(request, body))
                return *answer;
        }
        return {404};
    }
    const JsonValue value = Json::Deserialize(body);
    const auto* query = value.As<JsonObject>();
    if (!query)
        return {400};
    asked.push_back(QString::fromUtf8(body));
    if (request.path == QString(Path) + "optimize/v3/assignments")
        return {200, Json::Serialize(Assign(*query))};
    return {404};
}

// A player without a variant of an experiment is told so.
JsonObject PlatformBackend::Assign(const JsonObject& query) const {
    JsonList assignments;
    for (const JsonObject& each : query.GetListOf<JsonObject>("assignments")) {
        const QString name = each.GetString("experiment");
        const auto known = experiments.find(name);
        JsonObject assignment = known == experiments.end() ? JsonObject() : known->second;
        if (assignment.IsEmpty())
            assignment["error"] = JsonObject{{"code", "EXPERIMENT_DOES_NOT_EXIST"}, {"message", "There is none"}};
        assignment["experiment"] = name;
        assignments.push_back(assignment);
    }
    return {{"data", assignments}};
}
