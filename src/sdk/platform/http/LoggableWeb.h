#pragma once

#include "sdk/platform/http/WebTypes.h"

#include <QUrl>

class WebRequest;

// What may be logged of web traffic: players send their logs with a complaint.
struct LoggableWeb {
    static constexpr auto Redacted = "[Redacted]";

    // Headers, form fields, query parameters and JSON members whose values open something, or are what a player writes.
    static bool IsSecret(const QString& name);

    static QString Url(const QUrl& url); // the values of secret parameters are left out

    // A request or an answer as JSON. Of its body only what is JSON, too.
    static QString Record(const WebRequest& request);
    static QString Record(const WebResponse& response);

    // The command that sends a request with this JSON by hand, once the secrets are filled in.
    static QString CurlCall(const WebRequest& request, const QByteArray& json);
};
