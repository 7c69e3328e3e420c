#include "sdk/analytics/AnalyticsService.h"

#include "sdk/core/logging/Log.h"
#include "sdk/core/threading/TimeUtil.h"
#include "sdk/telemetry/TelvoGameEvents.h"
#include "sdk/telemetry/TelvoPlayerEvents.h"

#include <QUuid>

#include <cmath>

using AnalyticsLog = Log<AnalyticsService>;

namespace {

constexpr auto longestFrame = 10s; // a laptop that slept has a longer one

QDateTime TimeOf(int64_t milliseconds) {
    return milliseconds == 0 ? QDateTime() : QDateTime::fromMSecsSinceEpoch(milliseconds, Qt::UTC);
}

} // namespace

AnalyticsService::AnalyticsService(const AnalyticsSettings& settings, TrackServiceBase& track, Preferences& preferences,
                                   const DeviceInfo& device, LogServiceAdapter* log)
    : _state(settings, track, preferences, device, log),
      _telemetry(_state, hooks),
      _frameTimes(_state.Settings) {
    if (settings.WasAlreadyInstalled)
        preferences.Set(KeyOf("installed"), 1);
}

void AnalyticsService::Follow(ApplicationLifecycle& application, ServiceClientBase& client) {
    _client = &client;
    application.Started.Subscribe(lifetime, [this] { OnAppStarted(); });
    application.Paused.Subscribe(lifetime, [this](bool isPaused) { isPaused ? OnAppPaused() : OnAppResumed(); });
    application.Stopped.Subscribe(lifetime, [this] { OnAppShutdown(); });
    FrameClock::Instance().Each(FrameStep::HeartBeat, lifetime, [this] { OnFrame(); });
    WaitForPlayer(&client);
}

Task<void> AnalyticsService::WaitForPlayer(ServiceClientBase* client) {
    co_await client->WaitForReady();
    OnUserAuthenticated(client->Session()->Snid());
}

bool AnalyticsService::Do(const char* operation, bool isAllowed, const std::function<void()>& work) {
    if (!_state.CheckStarted(operation) || !isAllowed)
        return false;
    AnalyticsLog::Trace("Analytics Service: {0}()", operation);
    try {
        work();
    } catch (...) {
        AnalyticsLog::Error(QString(operation) + "() failed", std::current_exception());
        return false;
    }
    HeartBeat();
    return true;
}

// While the game runs, the end of its session is noted about once a minute. It is written at the next occasion: to wait
// for the disk in the middle of a turn would be seen.
void AnalyticsService::HeartBeat() {
    if (!_state.HasStarted || _isPaused)
        return;
    if (_state.Now() >= _nextMark)
        RememberSession(false);
    _telemetry.OnHeartBeat();
}

bool AnalyticsService::OnHeartBeat() {
    if (!_state.HasStarted)
        return false;
    HeartBeat();
    hooks.HeartBeat.Raise();
    return true;
}

QString AnalyticsService::KeyOf(const char* name) const {
    return QString("Corvane_Metrics_Analytics_%1_%2").arg(name, _state.Settings.AppId);
}

int64_t AnalyticsService::Stored(const char* name) const {
    return TimeUtil::TimestampToDateTime(_state.Preferences.GetLong(KeyOf(name))).toMSecsSinceEpoch();
}

void AnalyticsService::Store(const char* name, int64_t milliseconds) {
    _state.Preferences.Set(KeyOf(name), milliseconds / 1000);
}

void AnalyticsService::RememberSession(bool isSaved) {
    Store("previous_start_utc_timestamp", _sessionStart);
    Store("previous_active_utc_timestamp", _activeSince);
    Store("previous_end_utc_timestamp", _state.Now());
    _state.Preferences.Set(KeyOf("previous_session_id"), _state.SessionId);
    _nextMark = _state.Now() + _state.Settings.AutoSaveEndSessionAfter.count();
    if (isSaved)
        _state.Preferences.Save();
}

void AnalyticsService::ForgetSession() {
    for (const char* name : {"previous_start_utc_timestamp", "previous_active_utc_timestamp",
                             "previous_end_utc_timestamp", "previous_session_id"})
        _state.Preferences.DeleteKey(KeyOf(name));
}

void AnalyticsService::CountSession(int64_t length, const char* kingdom, const char* phylum, const QString& session,
                                    int64_t time) const {
    _state.Track.Log(TrackCount{.Counter = "session",
                                .Value = length,
                                .Taxonomy = {.Kingdom = kingdom, .Phylum = phylum},
                                .Attribute = session,
                                .OverrideFromTime = TimeOf(time)});
}

void AnalyticsService::StartSession(bool isCold) {
    _state.SessionId = QUuid::createUuid().toString(QUuid::WithoutBraces);
    CountSession(1, "started", isCold ? "cold_start" : "warm_start", _state.SessionId);
}

void AnalyticsService::EndSession(bool isNormal, int64_t start, int64_t active, int64_t end,
                                  const QString& session) const {
    if (start == 0 || end == 0 || start > end || active > end)
        return AnalyticsLog::Info("A session without a beginning or end is not reported");
    CountSession((end - start) / 1000, "ended", isNormal ? "cold_close" : "background", session, end);
    _state.Track.Log(TrackSession{.StartTs = TimeOf(start),
                                  .EndTs = TimeOf(end),
                                  .ActiveTime = TimeOf(active),
                                  .Taxonomy = {.Kingdom = _state.IsOffline ? "offline" : "online"},
                                  .Attribute1 = session});
}

bool AnalyticsService::OnAppStarted() {
    if (!Preconditions::False(_state.HasStarted, "OnAppStarted() has been called twice."))
        return false;
    _state.HasStarted = true;
    const int64_t now = _state.Now();
    _subSessionStart = now;
    if (Stored("installed_utc_timestamp") == 0) {
        Store("installed_utc_timestamp", now);
        _state.Preferences.Save();
    }
    GoOnOrStart();
    RememberSession(true);
    _load = LoadType::ColdBoot;
    _loadTime = std::chrono::milliseconds(_state.Settings.ColdStartLoadTime).count();
    _loadBegin = now;
    _frameTimes.Begin(FrameClock::Instance().Now());
    _telemetry.BeginProcessing();
    hooks.AppStarted.Raise();
    _state.Track.InitializeAppLoadId("OnAppStarted", true);
    return true;
}

// The session of a run that has died is this one, too, if it was only a moment ago.
void AnalyticsService::GoOnOrStart() {
    const int64_t start = Stored("previous_start_utc_timestamp");
    const int64_t active = Stored("previous_active_utc_timestamp");
    const int64_t end = Stored("previous_end_utc_timestamp");
    const QString session = _state.Preferences.GetString(KeyOf("previous_session_id"));
    ForgetSession();
    if (end != 0 && !session.isEmpty()) {
        const int64_t away = _state.Now() - end; // below 0 if the clock of the device was set back
        const bool isRecent = std::abs(away) < _state.Settings.NewSessionAfterInactivity.count();
        if (start != 0 && start < end && start <= _state.Now() && isRecent) {
            _sessionStart = start;
            _activeSince = active;
            _state.SessionId = session;
            return;
        }
        EndSession(false, start, active, end, session);
    }
    _sessionStart = _state.Now();
    _activeSince = 0;
    StartSession(true);
    const QString version = KeyOf("package_tracking_app_version");
    if (_state.Preferences.GetString(version) == _state.Settings.AppVersion)
        return;
    ReportPackages();
    _state.Preferences.Set(version, _state.Settings.AppVersion);
    _state.Preferences.Save();
}

// The player may never come back to the window.
void AnalyticsService::OnFocusLost() {
    if (_state.HasStarted && !_isPaused)
        RememberSession(true);
}

bool AnalyticsService::OnAppPaused() {
    if (!_state.HasStarted || _isPaused) {
        AnalyticsLog::Debug("OnAppPaused() has been called twice.");
        return false;
    }
    const int64_t now = _state.Now();
    if (_load != LoadType::None)
        _loadTime += now - _loadBegin;
    _telemetry.OnAppPaused();
    RememberSession(true);
    _isPaused = true;
    _pausedAt = now;
    CountSession((now - _subSessionStart) / 1000, "backgrounded", "background", _state.SessionId);
    _state.Track.RefreshAppLoadId("OnAppPaused", true);
    hooks.AppPaused.Raise();
    _state.Track.SendImmediately(); // all that was reported until now
    return true;
}

bool AnalyticsService::OnAppResumed() {
    if (!_state.HasStarted || !_isPaused) {
        AnalyticsLog::Debug("OnAppResumed() has been called, but OnAppPaused() was not called.");
        return false;
    }
    const int64_t now = _state.Now();
    ForgetSession();
    _resumeFrame = FrameClock::Instance().Now();
    _subSessionStart = now;
    CountSession((now - _pausedAt) / 1000, "foregrounded", "warm_start", _state.SessionId);
    if (_load == LoadType::None) {
        _load = LoadType::AfterResume;
        _loadTime = 0;
    }
    _loadBegin = now;
    _telemetry.OnAppResumed();
    if (_pausedAt + _state.Settings.NewSessionAfterInactivity.count() <= now) {
        EndSession(false, _sessionStart, _activeSince, _pausedAt, _state.SessionId);
        _sessionStart = now;
        StartSession(false);
    }
    _isPaused = false;
    _hasResumedSinceInteractive = true;
    RememberSession(true);
    ReportVisit();
    if (_network)
        _state.Track.Log(TelvoPlayerActive{.IsActive = _isInteractive, .SNUid = Network()});
    hooks.AppResumed.Raise();
    _state.Track.RefreshAppLoadId("OnAppResumed", true);
    HeartBeat();
    return true;
}

bool AnalyticsService::OnAppShutdown() {
    if (!_state.CheckStarted("OnAppShutdown"))
        return false;
    HeartBeat();
    EndSession(true, _sessionStart, _activeSince, _state.Now(), _state.SessionId);
    ForgetSession();
    _state.Preferences.Save();
    _state.Track.RefreshAppLoadId("OnAppShutdown", true);
    _state.SessionId = QString();
    _state.HasStarted = false;
    _isPaused = false;
    hooks.AppShutdown.Raise();
    return true;
}

bool AnalyticsService::OnRenewSession(bool isOffline) {
    const bool isKnown = Preconditions::True(
        _network.has_value(), "OnRenewSession() has been called without calling OnUserAuthenticated() first.");
    return Do("OnRenewSession", isKnown, [&] {
        const int64_t now = _state.Now();
        EndSession(true, _sessionStart, _activeSince, now, _state.SessionId); // still as it was
        _sessionStart = now;
        _activeSince = now;
        _state.IsOffline = isOffline;
        StartSession(false);
        RememberSession(true);
        hooks.RenewSession.Raise(isOffline);
        _state.Track.RefreshAppLoadId("OnRenewSession", true);
    });
}

bool AnalyticsService::SetOfflineStatus(bool isOffline) {
    return Do("SetOfflineStatus", true, [&] { _state.IsOffline = isOffline; });
}

bool AnalyticsService::OnStartInteractive(const QString& userData) {
    const bool isNew = !_isInteractive || _hasResumedSinceInteractive;
    if (!isNew)
        AnalyticsLog::Info("OnStartInteractive() has been called but the application is already interactive.");
    return Do("OnStartInteractive", isNew, [&] {
        SetUserData(userData);
        if (_load != LoadType::None)
            ReportLoadTime(userData);
        if (!std::exchange(_wasInteractive, true))
            _activeSince = _state.Now();
        _isInteractive = true;
        _hasResumedSinceInteractive = false;
        ReportVisit();
        hooks.StartInteractive.Raise(_state.CurrentUserData);
        _state.Track.RefreshAppLoadId("OnStartInteractive", true);
    });
}

void AnalyticsService::ReportLoadTime(const QString& userData) {
    const double seconds = static_cast<double>(_loadTime + _state.Now() - _loadBegin) / 1000;
    const char* category = _load == LoadType::ColdBoot      ? "cold_boot"
                           : _load == LoadType::AfterResume ? "after_resume"
                                                            : "phase_transition";
    _load = LoadType::None;
    if (_state.Log)
        return _state.Log->Log(
            _state.Measurement("load_time", category, _state.CurrentPhaseText(), {{"loadTime", seconds}}));
    _state.Track.Log(
        TrackCount{.Counter = "performance",
                   .Value = static_cast<int64_t>(std::nearbyint(seconds)), // halves to the even neighbour
                   .Taxonomy = {"load_time", "load_screen", "total_time", category, _state.Settings.AppVersion},
                   .Attribute = userData});
}

bool AnalyticsService::OnStopInteractive() {
    const bool isInteractive = Preconditions::True(
        _isInteractive, "OnStopInteractive() has been called, but OnStartInteractive() was not called.");
    return Do("OnStopInteractive", isInteractive, [&] {
        if (_load == LoadType::None) {
            _load = LoadType::AfterStopInteractive;
            _loadTime = 0;
            _loadBegin = _state.Now();
        }
        _isInteractive = false;
        hooks.StopInteractive.Raise();
        _state.Track.RefreshAppLoadId("OnStopInteractive", true);
    });
}

void AnalyticsService::SetGamePhase(GamePhase phase) {
    if (std::exchange(_state.CurrentGamePhase, phase) != phase)
        _frameKeys[0] = NameOf(phase);
}

void AnalyticsService::SetUserData(const QString& userData) {
    _state.CurrentUserData = userData;
    _frameKeys[1] = userData;
}

void AnalyticsService::OnFrame() {
    const auto length = FrameClock::Instance().FrameTime();
    if (_state.HasStarted && length > 0ms)
        DoTrackFrameTime(static_cast<double>(length.count()));
    OnHeartBeat();
}

// In the background frames go on, because the connection is kept, but nobody sees them.
bool AnalyticsService::DoTrackFrameTime(double milliseconds) {
    const auto now = FrameClock::Instance().Now();
    const bool isSeen = !_isPaused && now != _resumeFrame && milliseconds <= static_cast<double>(longestFrame / 1ms);
    if (!_state.HasStarted || !isSeen || !Preconditions::True(milliseconds >= 0, "Passed frame time is negative."))
        return false;
    if (_state.Settings.MaxFrameTimeStored == 0)
        return true;
    bool isTracked = _state.Settings.TrackNonCritical;
    sampler.Raise(SamplerQuestion::TrackFrameTime, _frameKeys, isTracked);
    if (isTracked) {
        for (const FrameTimes::Statistics& statistics :
             _frameTimes.Add({_state.CurrentGamePhase, _state.CurrentUserData}, milliseconds, now))
            SendFrameTimes(statistics);
    }
    hooks.TrackFrameTime.Raise(_state.CurrentGamePhase, _state.CurrentUserData, milliseconds);
    return true;
}

void AnalyticsService::SendFrameTimes(const FrameTimes::Statistics& statistics) const {
    using Performance = TelvoGamePerformance;
    static constexpr std::array names{"average", "p50", "p90", "p95", "p99", "p100"};
    const QString phase = _state.PhaseText(statistics.Of.Phase, statistics.Of.UserData);
    if (_state.Log)
        _state.Log->StartBatch();
    for (size_t i = 0; i < names.size(); ++i) {
        const QString name = names.at(i);
        const int64_t value = statistics.Milliseconds.at(i);
        if (_state.Log)
            _state.Log->Log(_state.Measurement("performance", "fps_" + name, phase,
                                               {{"frameTime", value}, {"numberOfSamples", statistics.Samples}}));
        else
            _state.Track.Log(TrackCount{
                .Counter = "performance",
                .Value = value,
                .Taxonomy = {i == 0 ? "fps" : "fps_" + name, phase, name, QString::number(statistics.Samples), {}},
                .Attribute = _state.SessionId});
    }
    if (_state.Log)
        _state.Log->EndBatch();
    for (size_t i = 0; i < names.size(); ++i)
        _state.Track.Log(Performance{.FpsCategory = static_cast<Performance::EFpsCategory>(i),
                                     .FpsValue = QString::number(statistics.Milliseconds.at(i)),
                                     .GamePhase = NameOf(statistics.Of.Phase),
                                     .UserData = statistics.Of.UserData});
}
