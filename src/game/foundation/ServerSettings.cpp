#include "game/foundation/ServerSettings.h"

#include "sdk/core/json/Json.h"

#include <QFile>

namespace {

template <class Enum> std::map<Enum, QString> ByName(const JsonObject& texts) {
    std::map<Enum, QString> values;
    for (const EnumName& each : EnumNames(Enum())) {
        const auto value = static_cast<Enum>(each.value);
        if (texts.Contains(NameOf(value)))
            values[value] = texts.GetString(NameOf(value));
    }
    return values;
}

} // namespace

std::optional<ServerSettings> ServerSettings::FromFile(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return std::nullopt;
    const JsonValue content = Json::Deserialize(file.readAll());
    const auto* fields = content.As<JsonObject>();
    if (!fields)
        return std::nullopt;
    ServerSettings settings{.WebUrls = ByName<Environment>(fields->GetObject("WebUrls")),
                            .Salts = ByName<Salt>(fields->GetObject("Salts")),
                            .WebSiteUrl = fields->GetString("WebSiteUrl"),
                            .CustomerSupportUrl = fields->GetString("CustomerSupportUrl"),
                            .PlatformUrl = fields->GetString("PlatformUrl"),
                            .PlatformExternalUrl = fields->GetString("PlatformExternalUrl"),
                            .AppId = fields->GetLong("AppId"),
                            .HeartbeatAppId = fields->GetString("HeartbeatAppId"),
                            .StorePublicKey = fields->GetString("StorePublicKey"),
                            .PromoToken = fields->GetString("PromoToken"),
                            .FeedbackAddress = fields->GetString("FeedbackAddress")};
    return settings.WebUrl(Environment::Production).isEmpty() ? std::nullopt : std::optional(settings);
}
