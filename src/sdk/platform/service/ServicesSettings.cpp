#include "sdk/platform/service/ServicesSettings.h"

#include "sdk/core/util/Preconditions.h"

ServicesSettings ServicesSettings::For(const QString& appId, const ServicesUrls& urls,
                                       CorvaneServicesEnvironment environment) {
    const auto url = urls.Services.find(environment);
    Preconditions::NotNullOrEmpty(appId, "ServicesSettings.CorvaneAppId");
    Preconditions::True(url != urls.Services.end(), "There is no address for {0}", environment);
    return {.CorvaneAppId = appId,
            .CorvaneServiceUrl = url == urls.Services.end() ? QString() : url->second,
            .CorvaneExternalServiceUrl = urls.External};
}
