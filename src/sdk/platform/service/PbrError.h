#pragma once

#include "sdk/platform/http/WebTypes.h"

// Why the maker's service platform refused a request.
NAMED_ENUM(PbrError, AppConfigError, AuthError, AuthExpired, AuthInvalidated, AuthException, InvalidAuthCode,
           JwtConfigError, Malformed, NetworkTokenInvalid, ServiceUnavailable, Timeout, Undefined, None)

struct PbrErrorUtils {
    static PbrError GetPbrError(const WebResponse& response);
    static PbrError GetPbrError(const QString& errorCategory); // in small letters

    static bool IsRetryable(PbrError error) {
        return error == PbrError::ServiceUnavailable || error == PbrError::Timeout;
    }
};
