/*
 * Turns the application's lifecycle, the frame clock and the player's login into reports on
 * sessions, load times and frame times. Operations that go through Do() are refused until
 * OnAppStarted() has set HasStarted, and again after OnAppShutdown() clears it. A load is timed in
 * _loadTime and _loadBegin across start, pause and resume, until OnStartInteractive() reports it.
 * Frame lengths go from OnFrame() through DoTrackFrameTime() into _frameTimes, and the statistics
 * that come back go out in SendFrameTimes(). Where _state.Log is set, it receives the measurements
 * in place of the TrackCount events.
 */
#include "sdk/analytics/AnalyticsService.h"

#include "sdk/core/logging/Log.h"
#include "sdk/core/threading/TimeUtil.h"
#include "sdk/telemetry/TelvoGameEvents.h"
#include "sdk/telemetry/TelvoPlayerEvents.h"

#include <cmath>

using AnalyticsLog = Log<AnalyticsService>;

namespace {

constexpr auto longestFrame = 10s; // a laptop that slept has a longer one

} // namespace

// _state and hooks are passed to the constructors of other members, so the class must keep
// declaring them ahead of those members.
AnalyticsService::AnalyticsService(const AnalyticsSettings& settings, TrackServiceBase& track, Preferences& preferences,
                                   const DeviceInfo& device, LogServiceAdapter* log)
    : _state(settings, track, preferences, device, log),
      _telemetry(_state, hooks),
      _frameTimes(_state.Settings) {
    if (settings.WasAlreadyInstalled)
        preferences.Set(_state.KeyOf("installed"), 1);
}

// The client is kept as a plain pointer, so it must outlive its use here.
void AnalyticsService::Follow(ApplicationLifecycle& application, ServiceClientBase& client) {
    _client = &client;
    application.Started.Subscribe(lifetime, [this] { OnAppStarted(); });
    application.Paused.Subscribe(lifetime, [this](bool isPaused) { isPaused ? OnAppPaused() : OnAppResumed(); });
    application.Stopped.Subscribe(lifetime, [this] { OnAppShutdown(); });
    FrameClock::Instance().Each(FrameStep::HeartBeat, lifetime, [this] { OnFrame(); });
    WaitForPlayer(&client);
}

// The session is read only once the client is ready, because its Snid identifies the player.
Task<void> AnalyticsService::WaitForPlayer(ServiceClientBase* client) {
    co_await client->WaitForReady();
    OnUserAuthenticated(client->Session()->Snid());
}

// Callers work out isAllowed beforehand and log the reason themselves, as a refusal here adds no
// message for it. If the work throws, the steps it has already taken stay done, the heart beat is
// left out and the caller gets false.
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

void AnalyticsService::HeartBeat() {
    if (!_state.HasStarted || _isPaused)
        return;
    _session.OnHeartBeat();
    _telemetry.OnHeartBeat();
}

// Raises the hook even while paused, when the inner HeartBeat() does nothing.
bool AnalyticsService::OnHeartBeat() {
    if (!_state.HasStarted)
        return false;
    HeartBeat();
    hooks.HeartBeat.Raise();
    return true;
}

bool AnalyticsService::OnAppStarted() {
    if (!Preconditions::False(_state.HasStarted, "OnAppStarted() has been called twice."))
        return false;
    // Set before the steps below, since HeartBeat() and Do() turn everything away without it.
    _state.HasStarted = true;
    const int64_t now = _state.Now();
    // Zero stands for never stored, so later starts keep the time of the first one.
    if (_state.Stored("installed_utc_timestamp") == 0)
        _state.Store("installed_utc_timestamp", now);
    if (_session.Begin())
        ReportPackages();
    _load = LoadType::ColdBoot;
    // The load starts with the configured time already on it: with 1500 ms configured and the game
    // ready 4000 ms after this call, 5.5 seconds are reported.
    _loadTime = std::chrono::milliseconds(_state.Settings.ColdStartLoadTime).count();
    _loadBegin = now;
    _frameTimes.Begin(FrameClock::Instance().Now());
    _telemetry.BeginProcessing();
    hooks.AppStarted.Raise();
    _state.Track.InitializeAppLoadId("OnAppStarted", true);
    return true;
}

// The player may never come back to the window.
void AnalyticsService::OnFocusLost() {
    if (_state.HasStarted && !_isPaused)
        _session.Save();
}

bool AnalyticsService::OnAppPaused() {
    if (!_state.HasStarted || _isPaused) {
        AnalyticsLog::Debug("OnAppPaused() has been called twice.");
        return false;
    }
    // Banks the load time so far, so that the pause itself isn't counted. A load begun at 1000 and
    // paused at 3000 holds 2000 ms; resumed at 60000 and ready at 61000, it comes to 3 seconds.
    if (_load != LoadType::None)
        _loadTime += _state.Now() - _loadBegin;
    _telemetry.OnAppPaused();
    _isPaused = true;
    _session.Pause();
    _state.Track.RefreshAppLoadId("OnAppPaused", true);
    hooks.AppPaused.Raise();
    // Comes after the hook, so that what its handlers report is sent too.
    _state.Track.SendImmediately(); // all that was reported until now
    return true;
}

bool AnalyticsService::OnAppResumed() {
    if (!_state.HasStarted || !_isPaused) {
        AnalyticsLog::Debug("OnAppResumed() has been called, but OnAppPaused() was not called.");
        return false;
    }
    _resumeFrame = FrameClock::Instance().Now();
    // A load that the pause interrupted keeps its category and banked time; only without one does
    // a new load begin.
    if (_load == LoadType::None) {
        _load = LoadType::AfterResume;
        _loadTime = 0;
    }
    _loadBegin = _state.Now();
    _telemetry.OnAppResumed();
    _session.Resume();
    // Must be cleared before the HeartBeat() below, which would otherwise return at once.
    _isPaused = false;
    // Lets OnStartInteractive() be accepted again, although _isInteractive may still be true from
    // before the pause.
    _hasResumedSinceInteractive = true;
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
    _session.End();
    _state.Track.RefreshAppLoadId("OnAppShutdown", true);
    // The session id is cleared only after the session has ended and the load id was refreshed.
    // The hook comes last, when HasStarted is already false, so operations its handlers call
    // through Do() are refused.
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
        _session.Renew(isOffline);
        hooks.RenewSession.Raise(isOffline);
        _state.Track.RefreshAppLoadId("OnRenewSession", true);
    });
}

bool AnalyticsService::SetOfflineStatus(bool isOffline) {
    return Do("SetOfflineStatus", true, [&] { _state.IsOffline = isOffline; });
}

bool AnalyticsService::OnStartInteractive(const QString& userData) {
    // A second call in a row is refused, unless the application was resumed in between.
    const bool isNew = !_isInteractive || _hasResumedSinceInteractive;
    if (!isNew)
        AnalyticsLog::Info("OnStartInteractive() has been called but the application is already interactive.");
    return Do("OnStartInteractive", isNew, [&] {
        SetUserData(userData);
        if (_load != LoadType::None)
            ReportLoadTime(userData);
        // The flag is never reset, so the session hears of this once in the life of the service,
        // however often loading screens come and go.
        if (!std::exchange(_wasInteractive, true))
            _session.OnInteractive();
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
    // Cleared once the category is chosen, so one load isn't reported twice.
    _load = LoadType::None;
    // The log gets the fraction, the count below whole seconds: 2500 ms is 2.5 here and 2 there.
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
        // A load still running, such as one since a resume, goes on with its own category and
        // start.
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
    // The name is looked up only when the phase changes, as this may be called with every frame.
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
    // A frame of exactly 10000 ms still counts. The comparison with _resumeFrame relies on the
    // clock giving the same Now() throughout a frame.
    const bool isSeen = !_isPaused && now != _resumeFrame && milliseconds <= static_cast<double>(longestFrame / 1ms);
    if (!_state.HasStarted || !isSeen || !Preconditions::True(milliseconds >= 0, "Passed frame time is negative."))
        return false;
    // Zero switches frame times off: the call succeeds, but neither the sampler nor the hook is
    // asked.
    if (_state.Settings.MaxFrameTimeStored == 0)
        return true;
    // The setting is the default answer, which the sampler's handlers may change. The hook below
    // is raised whatever they decide.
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
    // One index serves these names, the Milliseconds of the statistics and EFpsCategory, so all
    // three must keep the same order.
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
    // Sent whether or not there is a log, after its batch has been closed.
    for (size_t i = 0; i < names.size(); ++i)
        _state.Track.Log(Performance{.FpsCategory = static_cast<Performance::EFpsCategory>(i),
                                     .FpsValue = QString::number(statistics.Milliseconds.at(i)),
                                     .GamePhase = NameOf(statistics.Of.Phase),
                                     .UserData = statistics.Of.UserData});
}
