#include "game/player/analytics/MarketingService.h"

#include "game/foundation/BuildInfo.h"
#include "game/foundation/Logger.h"
#include "game/foundation/preferences/Prefs.h"
#include "game/foundation/web/BonusCalls.h"
#include "game/foundation/web/WebService.h"
#include "game/player/CurrentUser.h"
#include "game/player/ExperimentService.h"
#include "game/player/analytics/Analytics.h"
#include "sdk/core/Undo.h"

namespace {

constexpr auto referrerKey = "deep_link_sub1";
constexpr auto rewardAskedKey = "InviteByLinkDisplayKey";
constexpr auto firstGameEnd = "first_game_end";
constexpr std::array levelsThatCount{4, 8, 15, 25};

} // namespace

MarketingService::MarketingService(LoginEvents& login, ExperimentService& experiments, WebService& web,
                                   const CurrentUser& user, Prefs& prefs)
    : _web(web),
      _user(user),
      _prefs(prefs) {
    login.webLoggedIn.Subscribe(lifetime, [this](const WebLoginResponse& answer) {
        if (answer.status)
            _inviteChips = answer.external_invite_reward_chip;
    });
    experiments.OnExperimentsReady.Subscribe(lifetime, [this, &experiments] {
        if (_isStarted && !_isForbidden && experiments.CcpaExperiment.ProhibitsSdk())
            StopTracking(); // the player has changed the choice during the game
    });
}

void MarketingService::SetServices(IAttributionService& attribution, IProductAnalytics& analytics) {
    _attribution = &attribution;
    _analytics = &analytics;
    attribution.opened.Subscribe(lifetime, [this](const auto& link) { OnOpenedByLink(link); });
}

void MarketingService::OnVerified(int64_t xid, bool isForbidden, const DeviceInfo& device) {
    if (!_attribution)
        return;
    Start(isForbidden);
    const QString player = QString::number(xid);
    _attribution->SetPlayer(player,
                            {{"XID", player}, {"client_id", QString::number(static_cast<int32_t>(device.ClientId))}});
    Send("login");
    if (std::exchange(_inviter, player) != player)
        _inviteUrl.clear(); // or the chips for this player's friends would go to another one
    MakeInvitation(player);
    Log("login");
    CheckReferralRewarding();
    TrackDevice(device);
}

void MarketingService::Start(bool isForbidden) {
    _isForbidden = false;
    if (isForbidden)
        StopTracking();
    if (!std::exchange(_isStarted, true)) {
        _attribution->Start();
        Send("app_open");
    }
    Analytics::Track({.Counter = "appsflyer_initialization", .Kingdom = "initialize"});
    Log("app_open", {{"counter", "appsflyer_initialization"}, {"kingdom", "initialize"}});
}

void MarketingService::StopTracking() {
    _isForbidden = true;
    _attribution->StopTracking();
}

void MarketingService::TrackDevice(const DeviceInfo& device) const {
    Analytics* analytics = Analytics::Find();
    if (!analytics)
        return;
    for (const auto& [name, value] :
         {std::pair("android_id", device.AndroidId()), std::pair("google_aid", device.GoogleAdvertisingId)})
        analytics->TrackDevice(value, _attribution->UserId(),
                               {.Attribute = "appsflyer_device_tracking",
                                .Kingdom = device.OperatingSystem,
                                .Phylum = NameOf(device.Platform),
                                .Class = device.DeviceModel,
                                .Family = name,
                                .Genus = BuildInfo::BuildNumber()});
}

void MarketingService::Send(const QString& event, const IAttributionService::Fields& fields) const {
    if (_isStarted)
        _attribution->Send(event, fields);
}

void MarketingService::Log(const QString& event, const IProductAnalytics::Fields& fields) const {
    if (IsAnalyticsOpen())
        _analytics->Log(event, fields);
}

// --- How far the player has come

void MarketingService::TrackUserLevel(int32_t level) {
    if (std::ranges::find(levelsThatCount, level) == levelsThatCount.end())
        return;
    const QString event = QString("level%1_reach").arg(level);
    Send(event);
    Log(event);
}

bool MarketingService::IsFirst(const QString& key) {
    if (_prefs.GetBool(key))
        return false;
    _prefs.SetBool(key, true);
    return true;
}

void MarketingService::TrackFirstGameEnd() {
    if (_isStarted && IsFirst(_user.UserId + firstGameEnd))
        Send(firstGameEnd);
    if (IsAnalyticsOpen() && IsFirst(_user.UserId + "firebase_first_game_end"))
        Log(firstGameEnd);
}

void MarketingService::TrackPurchase(double price, const QString& currency, const QString& transactionId) {
    Send("purchase", {{"af_revenue", StringUtil::ToStringInvariant(price)},
                      {"af_currency", currency},
                      {"af_receipt_id", transactionId},
                      {"af_order_id", transactionId}});
}

void MarketingService::TrackAdMonetization(const QString& platform, double revenue, const QString& currency,
                                           const QString& mediation, const QString& unit, const QString& format) {
    Send("ad_monetization", {{"af_revenue", StringUtil::ToStringInvariant(revenue)}, {"af_currency", currency}});
    Log("ad_impression", {{"ad_platform", platform},
                          {"ad_source", mediation},
                          {"ad_unit_name", unit},
                          {"ad_format", format},
                          {"value", revenue},
                          {"currency", currency}});
}

// --- Invitations

// After a failure the next login tries again.
Task<void> MarketingService::MakeInvitation(QString xid) {
    if (!_inviteUrl.isEmpty())
        co_return;
    const QString url = co_await _attribution->MakeInvitation(
        {{"Channel", "mobile_share"}, {"Campaign", "invite_and_win"}, {referrerKey, xid}, {"af_sub1", xid}});
    if (xid != _inviter)
        co_return;
    _inviteUrl = url;
    if (_inviteUrl.isEmpty())
        Logger::Error("[MarketingService]::MakeInvitation there is no link");
}

void MarketingService::OnOpenedByLink(const std::map<QString, QString>& link) {
    const auto referrer = link.find(referrerKey);
    if (referrer == link.end())
        return;
    _referrer = referrer->second;
    CheckReferralRewarding();
}

// Who has invited the player is paid once, as soon as both of them are known.
Task<void> MarketingService::CheckReferralRewarding() {
    if (!_user.IsLoggedIn() || _referrer.isEmpty() || _prefs.GetBool(rewardAskedKey)
        || std::exchange(_isAskingForReward, true))
        co_return;
    const Undo asked([this] { _isAskingForReward = false; });
    Logger::Info("[MarketingService]::OnReferralDeepLinkReceived] Referrer: " + _referrer);
    if (co_await _web.Send(WebCalls::ReferralReward, {{"ref", _referrer}}))
        _prefs.SetBool(rewardAskedKey, true);
    else
        Logger::Error("[MarketingService]::OnReferralDeepLinkReceived] Reward Request failed!");
}
