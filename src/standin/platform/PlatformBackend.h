#pragma once

#include "sdk/core/json/JsonValue.h"
#include "standin/Desk.h"

// The maker's service platform on loopback, which all of its games share: today it tells the variants of experiments.
class PlatformBackend {
public:
    static constexpr auto Path = "platform/";

    static bool IsReport(const QString& path) { // reports are not counted among the calls
        return path.startsWith(QString(Path) + "track/") || path.startsWith(QString(Path) + "log/");
    }

    HttpResponse Handle(const HttpRequest& request, const std::vector<std::unique_ptr<Desk>>& desks);

    std::map<QString, JsonObject> experiments; // the variant and the variables of each
    std::vector<QString> asked;                // the bodies so far, for tests

private:
    JsonObject Assign(const JsonObject& query) const;
};
