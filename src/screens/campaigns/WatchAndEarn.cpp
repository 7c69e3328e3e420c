#include "screens/campaigns/WatchAndEarn.h"

#include "engine/popups/LoadingController.h"
#include "engine/popups/MessagePopup.h"
#include "engine/sound/AudioManager.h"
#include "game/connection/GameService.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/web/BonusCalls.h"
#include "game/foundation/web/BonusRecords.h"
#include "game/foundation/web/WebService.h"
#include "game/lobby/PlayedGames.h"
#include "game/player/CurrentUser.h"
#include "game/player/analytics/Analytics.h"
#include "screens/campaigns/IntroductionPopup.h"
#include "screens/doors/VideoDoor.h"
#include "screens/hud/HudController.h"
#include "sdk/core/Saturated.h"
#include "sdk/core/threading/TimeUtil.h"

namespace {

constexpr auto shownKey = "WatchAndEarnLastShownTimeKey";
constexpr auto unpaidKey = "WatchAndEarnUnpaidPlayer"; // who has seen a whole video, and has no chips for it yet
constexpr int32_t fewestGames = 3;                     // played on this day
constexpr WebCall lookWhetherPaid = WebCalls::WatchAndEarnStatus.Within(5s); // the star goes after 20 seconds

IntroductionSheet VideoSheet(bool hasWatched) { // after the video only the chips are left to collect
    return {.Title = Localization::Localized("ui_offer_watch_and_earn_title"),
            .Text = Localization::Localized("ui_offer_watch_and_earn_text"),
            .Action = Localization::Localized(hasWatched ? "collect" : "ui_lobby_watch"),
            .Symbol = hasWatched ? "" : "play",
            .Art = "store/offer-watch-and-earn"};
}

} // namespace

WatchAndEarn::WatchAndEarn(Client& client)
    : _client(client),
      _campaign(Campaigns::Instance().Add(
          {.Id = 1007,
           .Priority = 16,
           .IsAlwaysShown = true,
           .Locations = {CampaignShowLocation::MainAfterGame, CampaignShowLocation::LobbyAfterGame,
                         CampaignShowLocation::RiskyLobbyAfterGame, CampaignShowLocation::Vorid51LobbyAfterGame},
           .MayOpen = [this] { return MayOpen(); },
           .Show = [this] { return Show(); }})) {
    client.webLoggedIn.Subscribe(lifetime, [this](const WebLoginResponse&) { _isAvailable = _isReported = false; });
    client.loggedIn.Subscribe(lifetime, [this](const LoginResponse&) { Fetch(); });
    VideoDoor::Instance().loaded.Subscribe(lifetime, [this] { Report(); });
    client.game.On<UserInfoUpdateResponse>(lifetime, [this](const UserInfoUpdateResponse& update) {
        if (update.UserId == _client.user.UserId)
            Report();
    });
}

PanelRow WatchAndEarn::Row() {
    return {PanelName::WatchAndEarnView, IntroductionView::File(), {Layer::UI, 9}, [](PanelView& panel) {
                qobject_cast<IntroductionView*>(&panel)->Show(VideoSheet(false));
            }};
}

Task<void> WatchAndEarn::Fetch() {
    const auto answer = co_await _client.web.AskForPlayer<AdRewardResponse>(WebCalls::WatchAndEarnStatus);
    _isAvailable = answer && answer->IsAvailable();
    if (answer && !_isAvailable && IsUnpaid()) // the service has paid after all
        _client.prefs.DeleteKey(unpaidKey);
}

bool WatchAndEarn::IsUnpaid() const { return _client.prefs.GetString(unpaidKey) == _client.user.UserId; }

bool WatchAndEarn::MayOpen() const {
    const QDate shown = TimeUtil::TimestampToDateTime(_client.prefs.GetLong(shownKey)).toLocalTime().date();
    const bool isDue = VideoDoor::Instance().isReady() && PlayedGames::Count(_client.prefs) >= fewestGames
                       && shown != TimeUtil::CurrentDateTime().toLocalTime().date();
    return _isAvailable && (isDue || IsUnpaid());
}

void WatchAndEarn::Report() {
    if (_isReported || !MayOpen())
        return;
    _isReported = true;
    Campaigns::Instance().Report(_campaign);
}

Task<Campaign::Flight> WatchAndEarn::Show() {
    _isReported = true;
    _client.prefs.SetLong(shownKey, TimeUtil::CurrentTimestamp());
    Analytics::Track({.Counter = "popup",
                      .Attribute = VideoDoor::Instance().loadRequestId(),
                      .Kingdom = "watch_and_earn_popup",
                      .Phylum = "seen",
                      .Genus = Analytics::GetUserInfo()});
    for (;;) {
        const auto popup = Make<IntroductionPopup>(PanelName::WatchAndEarnView, VideoSheet(IsUnpaid()));
        co_await Campaigns::Instance().Present(popup);
        if (!popup->IsAccepted())
            co_return std::nullopt;
        if (!IsUnpaid()) {
            const RewardedAdResult result = co_await VideoDoor::Instance().Watch(RewardedVideoType::WatchAndEarn);
            if (result == RewardedAdResult::Cancelled || result == RewardedAdResult::CcpaNotAllowed)
                co_return std::nullopt;
            if (result == RewardedAdResult::Rewarded)
                _client.prefs.SetString(unpaidKey, _client.user.UserId);
            _isAnswerLost = false;
        }
        if (const auto flight = IsUnpaid() ? co_await Collect() : std::nullopt)
            co_return flight;
    }
}

// Nothing if the service has not paid; then the player has been told. If its answer was lost, the status tells whether
// it has paid: then the video is no longer available.
Task<Campaign::Flight> WatchAndEarn::Collect() {
    const Undo held = HudController::HoldBalances();
    Undo loading = LoadingController::Instance().Show();
    auto answer = co_await _client.web.AskForPlayer<AdRewardResponse>(WebCalls::WatchAndEarnReward);
    if (!answer) {
        _isAnswerLost = true;
        answer = co_await _client.web.AskForPlayer<AdRewardResponse>(lookWhetherPaid);
    }
    loading = {};
    const bool isPaid = answer && (answer->IsGiven() || (_isAnswerLost && !answer->IsAvailable()));
    if (!isPaid) {
        co_await MessagePopup::ShowError(
            Localization::Localized(answer ? "ui_reward_missing" : "default_error_message"));
        co_return std::nullopt;
    }
    _isAvailable = false;
    _client.prefs.DeleteKey(unpaidKey);
    const int64_t unseen = Saturated::Difference(_client.user.Unprocessed().Chips, _client.user.Chips);
    AudioManager::PlaySfx(SoundType::InAppPurchase, HapticPresetType::LightImpact);
    co_return HudController::Instance()->PlayCurrencyChangeAnimation(CurrencyType::Chip,
                                                                     answer->IsGiven() ? answer->amount : unseen);
}
