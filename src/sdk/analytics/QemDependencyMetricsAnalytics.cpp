#include "sdk/analytics/QemDependencyMetricsAnalytics.h"

#include "sdk/analytics/AnalyticsService.h"

namespace {

AnalyticsSettings UsualSettings(Qem::Initializer& all) {
    const auto application = all.Get<QemSettings>();
    return {.AppId = application->AppId,
            .AppVersion = application->AppVersion,
            .Demographic = {.Locale = DeviceInfo::LocaleCode()}};
}

} // namespace

void QemDependencyMetricsAnalytics::Init(Qem::Builder& builder) {
    builder.SetFactory<AnalyticsSettings>(
        [](Qem::Initializer& all) { return std::make_shared<AnalyticsSettings>(UsualSettings(all)); });
    builder.Set(std::shared_ptr<LogServiceAdapter>()); // none, unless the application has one
    builder.SetFactory<AnalyticsService>([](Qem::Initializer& all) {
        const auto settings = all.Get<AnalyticsSettings>();
        auto service = std::make_shared<AnalyticsService>(settings->Check() ? *settings : UsualSettings(all),
                                                          *all.Get<TrackServiceBase>(), *all.Get<Preferences>(),
                                                          *all.Get<DeviceInfo>(), all.Get<LogServiceAdapter>().get());
        service->Follow(*all.Get<ApplicationLifecycle>(), *all.Get<ServiceClientBase>());
        return service;
    });
}
