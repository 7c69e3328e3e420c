#pragma once

#include "engine/popups/MessagePopup.h"
#include "sdk/core/Event.h"
#include "sdk/core/NamedEnum.h"
#include "sdk/core/Single.h"
#include "sdk/core/Task.h"

NAMED_ENUM(RewardedVideoType, MainView, WatchAndEarn, WatchAndPlay, DailyBonus)
NAMED_ENUM(InterstitialType, Basic, GameEnd, FriendSendChips)
NAMED_ENUM(RewardedAdResult, NotLoaded, Failed, Cancelled, Rewarded, CcpaNotAllowed)

// Videos that bring the player something, and ads between two screens. The module of the ads fills the functions;
// without it nothing is offered or shown.
class VideoDoor : public Single<VideoDoor> {
public:
    std::function<bool()> isForbidden = [] { return false; }; // by the player's own choice
    std::function<bool()> isReady = [] { return false; };
    std::function<void()> load = [] {}; // asks for one more video
    std::function<Task<RewardedAdResult>(RewardedVideoType type)> show;
    std::function<void()> collect = [] {}; // pays for a video of the menu that another screen has shown
    std::function<QString()> loadRequestId = [] { return QString(); }; // for reports: id of the loaded video
    std::function<void()> loadInterstitial = [] {};
    std::function<Task<RewardedAdResult>(InterstitialType type)> showInterstitial;
    Event<> loaded;                                          // one more video is ready
    std::function<bool()> hasChoices = [] { return false; }; // whether the player may choose what advertisers learn
    std::function<void()> showChoices = [] {};

    bool HasVideos() const { return bool(show); }
    void Forget(); // the ads' module is gone

    static QString ClassOf(RewardedVideoType type); // its name in reports
    void TrackAdClick(RewardedVideoType type) const;
    static Task<Answer> Explain(const QString& why); // there is no video

    // Waits a moment for a video that is still loading, and tells the player if there is none.
    Task<RewardedAdResult> Watch(RewardedVideoType type);

    // Shows only an ad that has loaded, and tells the player nothing. `Cancelled` means that the player has closed it.
    Task<RewardedAdResult> ShowInterstitial(InterstitialType type);

    bool IsInterstitialAdsAvailable = false;            // set by the module that decides how often ads come
    bool WasLastInterstitialShowedSuccessfully = false; // set after each ad; cleared by whoever offers to be rid of ads

private:
    Task<bool> WaitForVideo();

public:
    Lifetime lifetime;
};
