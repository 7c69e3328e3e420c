#include "standin/desks/LogDesk.h"

#include "sdk/core/json/Json.h"
#include "standin/game/GameServer.h"

#include <cstdio>

std::vector<DeskWord> LogDesk::Words() {
    return {{"remotelog", "", "Sends the game's log to the log service, and prints what arrives there."}};
}

std::optional<HttpResponse> LogDesk::HandleReport(const HttpRequest& request, const QByteArray& body) {
    if (!request.path.contains("/log/v1/"))
        return std::nullopt;
    const JsonValue value = Json::Deserialize(body);
    const auto* sent = value.As<JsonObject>();
    if (!sent)
        return HttpResponse{400};
    const bool isBatch = sent->Contains("data");
    const std::vector<JsonObject> arrived = isBatch ? sent->GetListOf<JsonObject>("data") : std::vector{*sent};
    if (sent->Contains("modifiers") && sent->GetObject("modifiers") != modifiers) {
        modifiers = sent->GetObject("modifiers");
        if (Said("remotelog", ""))
            std::printf("LOG of %s\n", Json::Serialize(modifiers).constData());
    }
    for (const JsonObject& entry : arrived) {
        entries.push_back(entry);
        if (Said("remotelog", ""))
            std::printf("LOG %s\n", Json::Serialize(entry).constData());
    }
    std::fflush(stdout);
    const JsonList taken(arrived.size(), JsonObject{{"status_code", 0}});
    return HttpResponse{200, Json::Serialize(isBatch ? JsonObject{{"data", taken}} : JsonObject())};
}
