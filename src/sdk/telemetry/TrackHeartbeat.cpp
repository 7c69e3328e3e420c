#include "sdk/telemetry/TrackHeartbeat.h"

#include <numeric>

namespace {

constexpr int64_t sampleRate = 1000;
constexpr int32_t failuresBeforeRest = 10;

} // namespace

TrackHeartbeat::TrackHeartbeat(BatchedTrackService& track, TrackAppLoadIdProvider& loads,
                               const ServiceClientBase& client, const TrackSettings& settings)
    : _track(track),
      _client(client),
      _settings(settings),
      _scheduler(settings.HeartbeatInterval) {
    _scheduler.OnUpdate.Subscribe(lifetime, [this] { Report(); });
    _scheduler.Start(settings.HeartbeatInterval);
    loads.AppLoadIdInitialized.Subscribe(lifetime, [this](int64_t id) { _coldAppLoadId = id; });
    track.OnCallGenerated.Subscribe(lifetime, [this](const QString& kind) { ++_calls.at(TrackKindId(kind)); });
    track.OnBatchFlush.Subscribe(
        lifetime, [this](bool hasArrived, bool isHighPriority) { OnBatchFlush(hasArrived, isHighPriority); });
}

void TrackHeartbeat::Report() {
    const auto calls = std::exchange(_calls, {});
    const auto session = _client.Session();
    const bool isChosen = session && session->PlayerId() && session->PlayerId()->Value % sampleRate == 0;
    if (!isChosen && !_settings.InitializeForServer)
        return;
    QStringList counts;
    for (size_t id = 0; id < calls.size(); ++id)
        counts += QString("%1:%2").arg(id).arg(calls.at(id));
    TrackRecord record = RecordOf(TrackCount{
        .Counter = "csharp", // the service groups by it
        .Value = std::accumulate(calls.begin(), calls.end(), int64_t{0}),
        .Taxonomy = {.Kingdom = _settings.InitializeForServer ? "ServerQEMHeartbeatV1.0" : "MobileQEMHeartbeatV1.0",
                     .Class = _client.Settings().CorvaneAppId,
                     .Family = QString::number(_sequenceId++),
                     .Genus = counts.join(';')},
        .Attribute = _coldAppLoadId ? QString::number(*_coldAppLoadId) : QString(),
        .OverrideAppId = _settings.HeartbeatAppId});
    record.IsHeartbeat = true;
    _track.LogEvent(record);
}

void TrackHeartbeat::OnBatchFlush(bool hasArrived, bool isHighPriority) {
    if (isHighPriority)
        return;
    _failures = hasArrived ? 0 : _failures + 1;
    if (hasArrived)
        _scheduler.Start(); // at once, if it rested
    else if (_failures >= failuresBeforeRest)
        _scheduler.Stop();
}
