#include "sdk/platform/http/LoggableWeb.h"

#include <QUrlQuery>

#include <array>

bool LoggableWeb::IsSecret(const QString& name) {
    static constexpr std::array secrets{"authorization", "cookie",      "device_id", "google_id",  "hash",
                                        "json",          "payment_key", "secret",    "set-cookie", "signed_request",
                                        "sso_token",     "token",       "web_token", "xtoken"};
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

QString LoggableWeb::Headers(const WebHeaders& headers) {
    QStringList lines;
    for (const auto& [name, value] : headers)
        lines += name + ": " + (IsSecret(name) ? Redacted : value);
    return lines.join("; ");
}
