#include "game/player/analytics/Analytics.h"

#include "game/foundation/BuildInfo.h"
#include "game/foundation/Logger.h"
#include "sdk/analytics/AnalyticsService.h"
#include "sdk/core/util/Snid.h"
#include "sdk/telemetry/TelvoPlayerEvents.h"

#include <QUuid>

namespace {

constexpr auto pingInterval = 300s;

Taxonomy TaxonomyOf(const AnalyticsEvent& event) {
    return {event.Kingdom, event.Phylum, event.Class, event.Family, event.Genus};
}

void LogTermsOfService(AnalyticsService& engine, TelvoTermsOfService::EAction action) {
    engine.LogEvent(RecordOf(TelvoTermsOfService{.Action = action}));
}

} // namespace

Analytics::Analytics(AnalyticsService& engine, TrackServiceBase& telemetry, const CurrentUser& user,
                     const DeviceInfo& device)
    : SessionId(QUuid::createUuid().toString(QUuid::WithoutBraces)),
      _engine(engine),
      _telemetry(telemetry),
      _user(user),
      _device(device) {
    Logger::Info("[Analytics] Generated new session id: " + SessionId);
}

void Analytics::Track(const AnalyticsEvent& event) {
    if (Analytics* analytics = Find())
        analytics->_telemetry.Log(TrackCount{event.Counter, event.Value, TaxonomyOf(event), event.Attribute});
}

void Analytics::TrackDevice(const QString& deviceId, const QString& advertisingId, const AnalyticsEvent& event) {
    _telemetry.Log(TrackAssociation{
        .Attribute = event.Attribute, .Value1 = deviceId, .Taxonomy = TaxonomyOf(event), .Value4 = advertisingId});
}

EventUnit Analytics::GetUserInfoEventUnit() {
    const Analytics* analytics = Find();
    if (!analytics)
        return {};
    const CurrentUser& user = analytics->_user;
    return EventUnit()
        .Add(user.Chips)
        .Add(user.Tickets)
        .Add(user.Level)
        .Add(analytics->vipPoints())
        .Add(user.GoldKeys)
        .Add(user.SilverKeys);
}

void Analytics::OnTosShown() {
    if (Analytics* analytics = Find())
        LogTermsOfService(analytics->_engine, TelvoTermsOfService::EAction::View);
}

void Analytics::OnTosAccepted() {
    if (Analytics* analytics = Find())
        LogTermsOfService(analytics->_engine, TelvoTermsOfService::EAction::Accept);
}

void Analytics::OnUserAuthenticated(int64_t xid) {
    Analytics* analytics = Find();
    if (!analytics)
        return;
    analytics->LogPlayer(xid);
    analytics->LogLevel(analytics->_user.Level);
    analytics->_pings = std::make_unique<PeriodicJobScheduler>(pingInterval);
    analytics->_pings->OnUpdate.Subscribe(analytics->lifetime, [analytics] { analytics->LogPing(); });
    analytics->_pings->Start();
}

void Analytics::LogPlayer(int64_t xid) {
    TelvoPlayerDemographics player{.Email = _user.Email,
                                   .FirstName = _user.FirstName.isEmpty() ? _user.Name : _user.FirstName,
                                   .IP = _user.IpAddress,
                                   .LastName = _user.LastName};
    if (_user.AgeMax > 0)
        player.Age = _user.AgeMax;
    _engine.LogEvent(RecordOf(player));
    const QString device = deviceId();
    const Snid network = _user.IsFacebookUser() ? Snid::Facebook : Snid::Anonymous;
    _telemetry.Log(TrackAssociation{.Attribute = "snuid_device_mapping",
                                    .Value1 = device,
                                    .Value2 = static_cast<int64_t>(network),
                                    .Value3 = _user.UserId.toLongLong(),
                                    .Value4 = device,
                                    .Xid = xid});
}

void Analytics::LogLevel(int32_t level) {
    if (level > 0)
        _engine.OnLevelUp(QString::number(level));
}

void Analytics::LogPing() {
    _telemetry.Log(TrackCount{
        .Counter = "ping",
        .Value = 1,
        .Taxonomy = {.Kingdom = BuildInfo::BuildNumber(), .Phylum = deviceId(), .Family = _engine.SessionId()}});
}
