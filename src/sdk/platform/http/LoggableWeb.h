#pragma once

#include "sdk/platform/http/WebTypes.h"

#include <QUrl>

// What may be logged of web traffic: players send their logs with a complaint.
struct LoggableWeb {
    static constexpr auto Redacted = "[Redacted]";

    // Headers, form fields, query parameters and JSON members whose values open something.
    static bool IsSecret(const QString& name);

    static QString Url(const QUrl& url); // the values of secret parameters are left out
    static QString Headers(const WebHeaders& headers);
};
