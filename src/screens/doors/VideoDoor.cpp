#include "screens/doors/VideoDoor.h"

#include "engine/popups/LoadingController.h"
#include "game/foundation/localization/Localization.h"
#include "game/player/analytics/Analytics.h"
#include "sdk/core/tasks/TaskUtil.h"

namespace {

constexpr auto longestWait = 7s;

} // namespace

void VideoDoor::Forget() {
    isForbidden = isReady = hasChoices = [] { return false; };
    load = loadInterstitial = showChoices = [] {};
    loadRequestId = [] { return QString(); };
    show = nullptr;
    showInterstitial = nullptr;
}

QString VideoDoor::ClassOf(RewardedVideoType type) {
    return type == RewardedVideoType::MainView       ? "click_to_watch"
           : type == RewardedVideoType::WatchAndEarn ? "watch_and_earn"
           : type == RewardedVideoType::WatchAndPlay ? "watch_and_play"
                                                     : "daily_bonus";
}

Task<Answer> VideoDoor::Explain(const QString& why) {
    return MessagePopup::Ask({.message = why,
                              .mainAnswer = Localization::Localized("ui_popup_ok"),
                              .symbol = "watch",
                              .closesWithBackKey = true});
}

void VideoDoor::TrackAdClick(RewardedVideoType type) const {
    Analytics::Track({.Counter = "ad_monetization",
                      .Value = 99,
                      .Attribute = loadRequestId(),
                      .Kingdom = "rewarded",
                      .Phylum = "click_button",
                      .Class = EventUnit().Add(ClassOf(type)).Add(isReady() ? "available" : "not_available"),
                      .Genus = Analytics::GetUserInfo()});
}

Task<RewardedAdResult> VideoDoor::Watch(RewardedVideoType type) {
    TrackAdClick(type);
    if (!isForbidden() && !isReady() && !co_await WaitForVideo())
        co_return RewardedAdResult::Cancelled;
    const RewardedAdResult result = co_await show(type);
    if (result == RewardedAdResult::NotLoaded)
        co_await Explain(Localization::Localized("video_not_ready_message"));
    if (result == RewardedAdResult::Failed) // the player may have watched to the end, and expects the reward
        co_await Explain(Localization::Localized("default_error_message"));
    if (result == RewardedAdResult::CcpaNotAllowed)
        co_await Explain(Localization::Localized("ccpa_allow_message"));
    co_return result;
}

Task<RewardedAdResult> VideoDoor::ShowInterstitial(InterstitialType type) {
    WasLastInterstitialShowedSuccessfully = false;
    if (!showInterstitial)
        co_return RewardedAdResult::NotLoaded;
    co_return co_await showInterstitial(type);
}

// False if the player was called away meanwhile, for example by a lost connection.
Task<bool> VideoDoor::WaitForVideo() {
    const Undo loading = LoadingController::Instance().Show();
    bool isAwaited = true;
    TaskSource<void> ready;
    Lifetime waiting;
    LoadingController::Instance().interrupted.Subscribe(waiting, [&isAwaited] { isAwaited = false; });
    loaded.Subscribe(waiting, [&ready] { ready.Set(); });
    const Task<void> end = ready.GetTask();
    load();
    co_await WithTimeout(*this, end, longestWait);
    co_return isAwaited;
}
