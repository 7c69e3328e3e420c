#include "sdk/telemetry/log/PerformanceMetric.h"

#include "sdk/core/util/Preconditions.h"

#include <QStringList>

#include <map>

namespace {

constexpr auto device = "buildId deviceManufacturer deviceMemoryMB deviceModel deviceSKU deviceType networkCarrier "
                        "errorCount warningCount sessionId ";
constexpr auto load = "defconId loadDataType loadTimeMS skillLevel ";
constexpr auto funnel = "category loginType context funnelStep ";

// The fields in their order. One with a question mark is left out if it is empty.
struct Row {
    bool hasDevice;
    bool hasLoad;
    bool hasFunnel;
    const char* own;
};
const std::map<QString, Row> metrics{
    {"complete", {true, true, false, ""}},
    {"first_click", {true, true, false, ""}},
    {"interactive", {true, true, false, ""}},
    {"lobby", {true, true, false, ""}},
    {"level", {true, true, false, "levelId sequence"}},
    {"load_to_interactive", {true, true, false, "avgFrameTime maxFrameTime memUsage defcon"}},
    {"between_levels", {true, false, false, "avgFrameTime defcon levelId maxFrameTime memUsage"}},
    {"to_activity", {true, false, false, "avgFrameTime defcon gameActionId maxFrameTime memUsage"}},
    {"last_60_seconds", {true, false, false, "avgFrameTimeMS defcon maxFrameTimeMS memUsageMB"}},
    {"device_info", {true, false, false, "osVersion"}},
    {"stutter_game_action", {true, false, false, "gameActionId stutterRate"}},
    {"stutter_level", {true, false, false, "levelId stutterRate"}},
    {"stutter_last_60_seconds", {true, false, false, "stutterRate"}},
    {"stutter_load_to_interactive", {true, false, false, "stutterRate"}},
    {"login_funnel", {false, false, true, "confirmationMethod?"}},
    {"login_funnel_failure", {false, false, true, "errorMessage confirmationMethod?"}},
    {"login_funnel_view", {false, false, true, "viewName"}},
    {"level_up", {false, false, false, "levelId timestamp"}},
    {"session_info", {false, false, false, "networkConnection resumeType sessionId"}},
    {"app_info", {false, false, false, "appBuildNumber appVersion buildId gameSKU sessionId"}},
    {"network_perf",
     {false, false, false,
      "connTime connType deviceModel deviceType reqContLength reqHost reqMethod reqSendTime reqUri resCompressed "
      "resContLength resStatus"}},
    {"demographic",
     {false, false, false,
      "ageMax ageMin birthdate city country email emailStatus firstName gender ipCountry lastName locale phone "
      "pictureUrl state timezone userName zip"}}};

} // namespace

PerformanceMetric PerformanceMetric::Of(const QString& metric, const JsonObject& values) {
    const auto row = metrics.find(metric);
    if (!Preconditions::True(row != metrics.end(), "There is no metric {0}", metric))
        return {};
    const QString keys = QString(row->second.hasDevice ? device : "") + (row->second.hasLoad ? load : "")
                         + (row->second.hasFunnel ? funnel : "") + row->second.own;
    PerformanceMetric filled{metric, {}};
    for (QString key : keys.split(' ', Qt::SkipEmptyParts)) {
        const bool isOptional = key.endsWith('?');
        if (isOptional)
            key.chop(1);
        const JsonValue* value = values.Find(key);
        if (!isOptional || !values.GetString(key).isEmpty())
            filled.Fields[key] = value ? *value : JsonValue();
    }
    return filled;
}
