#pragma once

#include "sdk/core/NamedEnum.h"

#include <QString>

#include <chrono>
#include <map>
#include <optional>

NAMED_ENUM(CorvaneServicesEnvironment, Production, Staging, Internal, GlobalAccelerator)

// Where the maker's service platform is reached. All addresses end in "/".
struct ServicesUrls {
    std::map<CorvaneServicesEnvironment, QString> Services;
    QString External; // exchanges tokens that the maker gave elsewhere
};

// How the service client talks to the platform. A single request may have settings of its own.
struct ServicesSettings {
    QString CorvaneAppId;
    QString CorvaneServiceUrl;
    QString CorvaneExternalServiceUrl;
    std::chrono::milliseconds ServiceTimeoutTimeSpan = std::chrono::seconds(10); // 0 leaves it to the web client
    std::optional<uint32_t> MinimumCompressionLength = 512; // bytes of a body from which on it is sent as gzip
    bool AllowNullHttpResponses = false;                    // whether an answer without a text is a success

    static ServicesSettings For(const QString& appId, const ServicesUrls& urls,
                                CorvaneServicesEnvironment environment = CorvaneServicesEnvironment::Production);
};
