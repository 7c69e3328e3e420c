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

Result<QString, ServerSettings> ServerSettings::FromFile(const QString& path) {
    using Read = Result<QString, ServerSettings>;
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return Read::Failure("\"" + path + "\" cannot be read: " + file.errorString() + '.');
    const JsonValue content = Json::Deserialize(file.readAll());
    const auto* fields = content.As<JsonObject>();
    if (!fields)
        return Read::Failure("\"" + path + "\" is not JSON.");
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
    if (settings.WebUrl(Environment::Production).isEmpty())
        return Read::Failure("\"" + path + "\" names no address for Production in its WebUrls.");
    return Read::Success(settings);
}
