#include "sdk/platform/http/LoggableWeb.h"

#include "sdk/core/json/Json.h"
#include "sdk/platform/http/WebClient.h"

#include <QUrlQuery>

#include <array>

namespace {

JsonObject HeadersOf(const WebHeaders& headers) {
    JsonObject object;
    for (const auto& [name, value] : headers)
        object[name] = LoggableWeb::IsSecret(name) ? QString(LoggableWeb::Redacted) : value;
    return object;
}

JsonValue WithoutSecrets(const JsonValue& value) {
    if (const auto* list = value.As<JsonList>()) {
        JsonList cleaned;
        for (const JsonValue& item : *list)
            cleaned.push_back(WithoutSecrets(item));
        return cleaned;
    }
    const auto* object = value.As<JsonObject>();
    if (!object)
        return value;
    JsonObject cleaned;
    for (const JsonMember& member : object->Members())
        cleaned[member.Name] =
            LoggableWeb::IsSecret(member.Name) ? JsonValue(LoggableWeb::Redacted) : WithoutSecrets(member.Value);
    return cleaned;
}

JsonValue BodyOf(const WebHeaders& headers, const QByteArray& bytes) {
    const auto type = headers.find("Content-Type");
    const bool isJson = type != headers.end() && type->second.startsWith("application/json");
    return isJson ? WithoutSecrets(Json::Deserialize(bytes)) : JsonValue(LoggableWeb::Redacted);
}

QString Quoted(QString text) { return " '" + text.replace('\'', "'\\''") + '\''; } // for a shell

QString TextOf(const JsonObject& record) { return QString::fromUtf8(Json::Serialize(record)); }

} // namespace

bool LoggableWeb::IsSecret(const QString& name) {
    static constexpr std::array secrets{"access_token",
                                        "authorization",
                                        "chatstr",
                                        "cmp_controller_id",
                                        "cookie",
                                        "device_id",
                                        "device_token",
                                        "email",
                                        "onesignal_player_id",
                                        "fpt",
                                        "game_center_id",
                                        "google_id",
                                        "hash",
                                        "idfa",
                                        "json",
                                        "messagetxt",
                                        "payment_key",
                                        "pepsi_ticket",
                                        "identity_token",
                                        "playerpin",
                                        "secret",
                                        "set-cookie",
                                        "pin",
                                        "signed_request",
                                        "sso_token",
                                        "ticket",
                                        "token",
                                        "user_complaint",
                                        "user_message",
                                        "web_token",
                                        "xtoken"};
    return std::ranges::find(secrets, name.toLower()) != secrets.end();
}

QString LoggableWeb::Url(const QUrl& url) {
    QUrl loggable = url.adjusted(QUrl::RemoveUserInfo | QUrl::RemoveQuery);
    QUrlQuery query;
    for (const auto& [name, value] : QUrlQuery(url).queryItems(QUrl::FullyDecoded))
        query.addQueryItem(name, IsSecret(name) ? Redacted : value);
    if (!query.isEmpty())
        loggable.setQuery(query);
    return loggable.toString();
}

QString LoggableWeb::Record(const WebRequest& request) {
    return TextOf({{"Url", Url(QUrl(request.Url))},
                   {"Method", NameOf(request.Method)},
                   {"Headers", HeadersOf(request.Headers)},
                   {"Body", BodyOf(request.Headers, request.Bytes)}});
}

QString LoggableWeb::Record(const WebResponse& response) {
    return TextOf({{"Status", response.Status},
                   {"Headers", HeadersOf(response.Headers)},
                   {"Body", BodyOf(response.Headers, response.Bytes)}});
}

QString LoggableWeb::CurlCall(const WebRequest& request, const QByteArray& json) {
    QString command = "curl -i -X " + NameOf(request.Method).toUpper();
    for (const auto& [name, value] : request.Headers)
        command += " -H" + Quoted(name + ':' + (IsSecret(name) ? QString(Redacted) : value));
    if (!json.isEmpty())
        command += " -d" + Quoted(QString::fromUtf8(Json::Serialize(WithoutSecrets(Json::Deserialize(json)))));
    return command + Quoted(Url(QUrl(request.Url)));
}
