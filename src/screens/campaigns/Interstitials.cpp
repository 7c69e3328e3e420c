/*
 * Decides when an advertisement may follow a game, and keeps the counts behind that decision in
 * memory and in the preferences. The web login loads the counts, and the game login asks the
 * service for the display rules, without which nothing opens. Leaving a table records its game
 * type, which MayOpen checks together with the daily cap, the rules and the number of games since
 * the last ad. After each ad, Show stores the new counts and asks for the rules again.
 */
#include "screens/campaigns/Interstitials.h"

#include "game/connection/GameService.h"
#include "game/foundation/Logger.h"
#include "game/foundation/web/BonusCalls.h"
#include "game/foundation/web/WebService.h"
#include "game/lobby/PlayedGames.h"
#include "game/messages/TableMessages.h"
#include "game/player/CurrentUser.h"
#include "game/player/ExperimentService.h"
#include "screens/doors/VideoDoor.h"
#include "sdk/core/threading/TimeUtil.h"

namespace {

constexpr auto lastShownKey = "GuestLastInterstitialShownCounter";
constexpr auto shownTodayKey = "UserInterstitialDailyShownCounterKey";
constexpr int64_t secondsOfADay = 24 * 60 * 60;

} // namespace

Interstitials::Interstitials(Client& client) : _client(client) {
    using enum CampaignShowLocation;
    Campaigns::Instance().Add({.Id = 1014,
                               .Priority = 15,
                               .IsAlwaysShown = true,
                               .Locations = {MainAfterGame, LobbyAfterGame, RiskyLobbyAfterGame},
                               .MayOpen = [this] { return MayOpen(); },
                               .Show = [this] { return Show(); }});
    client.webLoggedIn.Subscribe(lifetime, [this](const WebLoginResponse& answer) {
        if (answer.status)
            Begin();
    });
    client.loggedIn.Subscribe(lifetime, [this](const LoginResponse&) { Refresh(); });
    client.game.On<UserInfoUpdateResponse>(lifetime, [this](const UserInfoUpdateResponse& update) {
        if (update.UserId == _client.user.UserId)
            Preload();
    });
    client.game.On<LeaveTableResponse>(
        lifetime, [this](const LeaveTableResponse& left) { _lastGameType = static_cast<int32_t>(left.GameTypeInt); });
}

void Interstitials::Begin() {
    _lastGameType = 0;
    const int64_t first = _client.prefs.GetLong(PlayedGames::firstTimeKey);
    // The day runs from the first game, not from midnight: with a first game at 20:00, a login at
    // 19:00 the next day keeps the counts and one at 20:00 clears them. They are cleared before
    // being read below.
    if (first == 0 || TimeUtil::CurrentTimestamp() - first >= secondsOfADay) {
        _client.prefs.SetInt(lastShownKey, 0);
        _client.prefs.SetInt(shownTodayKey, 0);
    }
    _lastShownAt = _client.prefs.GetInt(lastShownKey);
    _shownToday = _client.prefs.GetInt(shownTodayKey);
}

bool Interstitials::MayOpen() {
    const CurrentUser& user = _client.user;
    // IsDue comes last because it can reset the last shown count; it runs only when all the other
    // conditions hold. An empty _status means that ads are not allowed.
    const bool isDue = _shownToday < _client.experiments.GameConfigExperiment.InterstitialDailyCap
                       && _lastGameType == static_cast<int32_t>(ServerGameType::Default) && _status
                       && _status->CanShowAd(user.Chips, user.Tickets, user.Level) && IsDue();
    Logger::Info(QString("[InterstitialsController]::ShouldShowAd -> ")
                 + (isDue ? NameOf(AdType::Interstitial) : "FALSE"));
    return isDue;
}

// With a minimum of 3 games and an interval of 4, the first ad is due at 3 games and, if shown
// then, the next at 7.
bool Interstitials::IsDue() {
    const GameConfigExperiment& config = _client.experiments.GameConfigExperiment;
    const int32_t games = PlayedGames::Count(_client.prefs);
    Logger::Info(QString("[InterstitialsController]::ShouldShowInterstitialForEveryUser Daily Game Count: %1, Last "
                         "interstitial Shown Game Count: %2, Interstitial Daily Shown Cap Counter: %3")
                     .arg(games)
                     .arg(_lastShownAt)
                     .arg(_shownToday));
    // So few games mean that the count has started again. A mark of 7 from before, set against a
    // count of 3, would give -4 and hold ads back for too long.
    if (games < config.InterstitialMinDailyGameCount) {
        _lastShownAt = 0;
        _client.prefs.SetInt(lastShownKey, 0);
        return false;
    }
    return _lastShownAt == 0 || games - _lastShownAt >= config.InterstitialGameCountInterval;
}

// A failed ad counts, too: else the game would try again after each game.
Task<Campaign::Flight> Interstitials::Show() {
    co_await VideoDoor::Instance().ShowInterstitial(InterstitialType::GameEnd);
    _lastShownAt = PlayedGames::Count(_client.prefs);
    ++_shownToday;
    // Both numbers are stored at once, so a restart of the game on the same day neither lifts the
    // cap nor shortens the interval.
    _client.prefs.SetInt(lastShownKey, _lastShownAt);
    _client.prefs.SetInt(shownTodayKey, _shownToday);
    // Prepares the next ad, or turns ads off if this one reached the cap.
    Refresh();
    co_return std::nullopt;
}

// Clearing _status is enough to stop both MayOpen and Preload; the flag passes the same decision
// on to VideoDoor.
void Interstitials::KeepAway() {
    _status.reset();
    VideoDoor::Instance().IsInterstitialAdsAvailable = false;
}

// When the day's limit is reached, the service need not be asked.
Task<void> Interstitials::Refresh() {
    if (_shownToday >= _client.experiments.GameConfigExperiment.InterstitialDailyCap)
        co_return KeepAway();
    const auto answer = co_await _client.web.AskForPlayer<AdDisplayRulesResponse>(WebCalls::AdDisplayRules);
    // No answer and an answer without this entry are treated alike: no ads.
    const AdStatus* status = answer ? answer->Find("interstitial") : nullptr;
    if (!status)
        co_return KeepAway();
    // Copied, because the pointer leads into the answer, which ends with this coroutine.
    _status = *status;
    VideoDoor::Instance().IsInterstitialAdsAvailable = true;
    Preload();
}

void Interstitials::Preload() const {
    // The cap is tested here as well, since updates of the player's data call this without going
    // through Refresh.
    if (_status && _shownToday < _client.experiments.GameConfigExperiment.InterstitialDailyCap)
        VideoDoor::Instance().loadInterstitial();
}
