#pragma once

#include "standin/Desk.h"

// The maker's log service, which keeps what a game sends of its log.
class LogDesk : public Desk {
public:
    using Desk::Desk;

    static std::vector<DeskWord> Words();

    std::optional<HttpResponse> HandleReport(const HttpRequest& request, const QByteArray& body) override;

    std::vector<JsonObject> entries; // and measurements
    JsonObject modifiers;            // of the last of them: the device
};
