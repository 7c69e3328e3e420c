#pragma once

#include "sdk/analytics/AnalyticsTelemetry.h"
#include "sdk/analytics/FrameTimes.h"
#include "sdk/analytics/PlaySession.h"
#include "sdk/core/ApplicationLifecycle.h"
#include "sdk/platform/service/ServiceClientBase.h"

// Turns what happens to the application and the player into telemetry: how long the player plays, on what device, and
// how smoothly the game runs there.
//
// Pitfall: features report through `Analytics`, not here, or the same thing is counted twice.
class AnalyticsService {
public:
    AnalyticsService(const AnalyticsSettings& settings, TrackServiceBase& track, Preferences& preferences,
                     const DeviceInfo& device, LogServiceAdapter* log = nullptr);

    // Follows from then on how the application fares, and which player logs in first.
    void Follow(ApplicationLifecycle& application, ServiceClientBase& client);

    QString SessionId() const { return _state.SessionId; }

    // Each of these is false if it was refused. The log says why.
    bool OnAppStarted();
    bool OnAppPaused();
    bool OnAppResumed();
    bool OnAppShutdown();
    bool OnHeartBeat(); // of each frame
    void OnFocusLost();
    bool OnUserAuthenticated(Snid network);
    bool OnRenewSession(bool isOffline);
    bool SetOfflineStatus(bool isOffline);

    // Until the game is ready for the player, and again while a loading screen is shown, time is load time.
    bool OnStartInteractive(const QString& userData = {});
    bool OnStopInteractive();

    void SetGamePhase(GamePhase phase);
    void SetUserData(const QString& userData);
    bool DoTrackFrameTime(double milliseconds);
    bool DoTrackFrameTime(GamePhase phase, const QString& userData, double milliseconds) {
        SetGamePhase(phase);
        SetUserData(userData);
        return DoTrackFrameTime(milliseconds);
    }

    TrackResult LogEvent(const TrackRecord& event) { return _state.Track.LogEvent(event); }

    // What happens once. A list of parameters fills the taxonomy from its first free place on.
    bool OnSetGameLanguage(const QString& inGameLocale, const QString& localeType = {});
    bool OnLevelUp(const QString& level);
    bool OnFtueCompleted();
    bool OnTutorialCompleted(const QString& tutorialName);
    bool OnUserRegistered(Snid network);
    bool Count(const QString& counter, int32_t value = 1, const QStringList& parameters = {});
    bool OnGameAction(const QString& gameAction, int32_t value = 1, const QStringList& parameters = {});
    bool OnSuccessfulPurchase(const Purchase& purchase);
    bool OnGameEconomyAction(const EconomyAction& action);
    bool OnLocalNotificationScheduled(const QString& templateName, const QString& notificationId,
                                      const QDateTime& deliveryTime);
    bool OnLocalNotificationCanceled(const QString& templateName, const QString& notificationId);
    bool OnLocalNotificationClicked(const QString& templateName, const QString& notificationId);
    bool OnPushNotificationClicked(const QString& sendKey);
    bool OnCrash(const QString& crashInfo);

    AnalyticsHooks hooks;
    AnalyticsSampler sampler;

private:
    enum class LoadType { None, ColdBoot, AfterResume, AfterStopInteractive };

    // The frame of an operation: it needs the game to have started, and what it throws is logged.
    bool Do(const char* operation, bool isAllowed, const std::function<void()>& work);
    void HeartBeat();
    bool ShouldTrack(SamplerQuestion question, const QStringList& keys = {});

    void ReportLoadTime(const QString& userData);
    void OnFrame();
    void SendFrameTimes(const FrameTimes::Statistics& statistics) const;
    Task<void> WaitForPlayer(ServiceClientBase* client);

    void ReportInstall(const QString& network);
    void ReportVisit();
    void ReportDevice();
    void ReportNotifications();
    void ReportPackages() const; // once for each version of the game
    bool IsDue(const char* name, std::chrono::milliseconds interval) const;
    QString Network() const { return _network ? NameOf(*_network) : QString(); }
    TrackMessage Notification(const QString& templateName, const QString& notificationId) const;
    static Taxonomy TaxonomyOf(const QString& kingdom, const QStringList& parameters);

    SharedState _state;
    PlaySession _session{_state};
    AnalyticsTelemetry _telemetry;
    FrameTimes _frameTimes;
    ServiceClientBase* _client = nullptr;
    std::optional<Snid> _network; // of the first player of this run

    std::optional<int64_t> _lastVisit; // when one was reported last, in milliseconds since 1970
    bool _isPaused = false;
    bool _wasInteractive = false;
    bool _isInteractive = false;
    bool _hasResumedSinceInteractive = false;
    LoadType _load = LoadType::ColdBoot;
    int64_t _loadTime = 0; // so far
    int64_t _loadBegin = 0;
    std::array<QString, 2> _frameKeys{NameOf(GamePhase::InGame), ""}; // the phase and user data, as the sampler is told
    std::chrono::milliseconds _resumeFrame{-1}; // the first frame after a pause is as long as the pause

public:
    Lifetime lifetime;
};
