#include "sdk/platform/service/PbrError.h"

namespace {

struct Category {
    const char* name; // behind "pbr."
    PbrError error;
};

constexpr std::array categories{
    Category{"auth.appnotfound", PbrError::AppConfigError},
    Category{"auth.appmisconfigured", PbrError::AppConfigError},
    Category{"auth.appnotverified", PbrError::AppConfigError},
    Category{"auth.networkappidnotfound", PbrError::AppConfigError},
    Category{"auth.networkappidnotmapped", PbrError::AppConfigError},
    Category{"auth.unavailable", PbrError::AppConfigError},
    Category{"auth.externalappauthdisabled", PbrError::AppConfigError},
    Category{"auth.multiplenetworkappidsnotsupported", PbrError::AppConfigError},
    Category{"auth.missingnetworkinfo", PbrError::AppConfigError},
    Category{"auth.jwknotfound", PbrError::JwtConfigError},
    Category{"auth.jwkproviderinvalidresponse", PbrError::JwtConfigError},
    Category{"auth.authcodenotfound", PbrError::InvalidAuthCode},
    Category{"auth.authcodeinvalid", PbrError::InvalidAuthCode},
    Category{"cancelled", PbrError::Timeout},
    Category{"timeout", PbrError::Timeout},
    Category{"upstream.unavailable", PbrError::ServiceUnavailable},
    Category{"overloaded", PbrError::ServiceUnavailable},
    Category{"request.malformed", PbrError::Malformed},
    Category{"requestdecodingexception", PbrError::Malformed},
    Category{"decompression.exception", PbrError::Malformed},
    Category{"response.malformed", PbrError::Malformed},
    Category{"malformedpath", PbrError::Malformed},
    Category{"auth.malformedauth", PbrError::Malformed},
    Category{"auth.userunknown", PbrError::AuthError},
    Category{"auth.expired", PbrError::AuthExpired},
    Category{"auth.invalidated", PbrError::AuthInvalidated},
    Category{"auth.signatureinvalid", PbrError::AuthError},
    Category{"auth.networktokeninvalid", PbrError::NetworkTokenInvalid},
    Category{"auth.refreshtokennotfound", PbrError::AuthError},
    Category{"auth.networknotsupported", PbrError::AuthError},
    Category{"auth.complianceauthdisabled", PbrError::AuthError},
    Category{"auth.exception", PbrError::AuthException},
};

} // namespace

PbrError PbrErrorUtils::GetPbrError(const WebResponse& response) {
    return GetPbrError(response.GetHeader("ERROR-CATEGORY").toLower());
}

PbrError PbrErrorUtils::GetPbrError(const QString& errorCategory) {
    if (!errorCategory.startsWith("pbr"))
        return PbrError::None;
    const auto found = std::ranges::find_if(
        categories, [&](const Category& category) { return errorCategory == QLatin1String("pbr.") + category.name; });
    return found == categories.end() ? PbrError::Undefined : found->error;
}
