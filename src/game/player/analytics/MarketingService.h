#pragma once

#include "game/player/LoginEvents.h"
#include "sdk/platform/outside/IAttributionService.h"
#include "sdk/platform/outside/IProductAnalytics.h"

class CurrentUser;
class ExperimentService;
class Prefs;
class WebService;
struct DeviceInfo;

// Tells the outside services for attribution and product analytics how far a player has come, and has the link by which
// the player invites others. Without these services it does nothing.
class MarketingService {
public:
    MarketingService(LoginEvents& login, ExperimentService& experiments, WebService& web, const CurrentUser& user,
                     Prefs& prefs);

    void SetServices(IAttributionService& attribution, IProductAnalytics& analytics);

    // After each login, once the player has agreed to what the law asks for. The services are told nothing of a player
    // who forbids the use of personal data, but invitations work in both directions.
    void OnVerified(int64_t xid, bool isForbidden, const DeviceInfo& device);

    void TrackUserLevel(int32_t level);
    void TrackFirstGameEnd(); // once for each player and service
    void TrackPurchase(double price, const QString& currency, const QString& transactionId);
    void TrackAdMonetization(const QString& platform, double revenue, const QString& currency, const QString& mediation,
                             const QString& unit, const QString& format);

    const QString& InviteURL() const { return _inviteUrl; }   // empty until it is made
    int64_t InviteChipAmount() const { return _inviteChips; } // for each friend who comes by it

private:
    void Start(bool isForbidden);
    void StopTracking();
    void TrackDevice(const DeviceInfo& device) const;
    void Send(const QString& event, const IAttributionService::Fields& fields = {}) const;
    void Log(const QString& event, const IProductAnalytics::Fields& fields = {}) const;
    bool IsAnalyticsOpen() const { return _isStarted && !_isForbidden; }
    bool IsFirst(const QString& key); // and is not from now on
    Task<void> MakeInvitation(QString xid);
    void OnOpenedByLink(const std::map<QString, QString>& link);
    Task<void> CheckReferralRewarding();

    WebService& _web;
    const CurrentUser& _user;
    Prefs& _prefs;
    IAttributionService* _attribution = nullptr;
    IProductAnalytics* _analytics = nullptr;
    bool _isStarted = false;
    bool _isForbidden = false;
    QString _inviter; // the player whose link it is
    QString _inviteUrl;
    int64_t _inviteChips = 0;
    QString _referrer; // who has invited this player
    bool _isAskingForReward = false;

public:
    Lifetime lifetime;
};
