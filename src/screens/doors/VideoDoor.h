#pragma once

#include "engine/popups/MessagePopup.h"
#include "sdk/core/Event.h"
#include "sdk/core/NamedEnum.h"
#include "sdk/core/Single.h"
#include "sdk/core/Task.h"

NAMED_ENUM(RewardedVideoType, MainView, WatchAndEarn, WatchAndPlay, DailyBonus)
NAMED_ENUM(InterstitialType, Basic, GameEnd, FriendSendChips)
NAMED_ENUM(RewardedAdResult, NotLoaded, Failed, Cancelled, Rewarded, CcpaNotAllowed)

// Short videos that bring the player something, and ads between two things that he does. Whoever has them fills the
// functions; without them nobody offers or shows one.
class VideoDoor : public Single<VideoDoor> {
public:
    std::function<bool()> isForbidden = [] { return false; }; // by the player himself: each is refused at once
    std::function<bool()> isReady = [] { return false; };
    std::function<void()> load = [] {}; // asks for one more video
    std::function<Task<RewardedAdResult>(RewardedVideoType type)> show;
    std::function<void()> collect = [] {}; // pays a video of the menu that somebody else has shown
    std::function<QString()> loadRequestId = [] { return QString(); }; // in reports, of the video that is ready
    std::function<void()> loadInterstitial = [] {};
    std::function<Task<RewardedAdResult>(InterstitialType type)> showInterstitial;
    Event<> loaded;                                          // one more video is ready
    std::function<bool()> hasChoices = [] { return false; }; // of what advertisers may know of the player
    std::function<void()> showChoices = [] {};

    bool HasVideos() const { return bool(show); }
    void Forget(); // there are no ads any more

    static QString ClassOf(RewardedVideoType type); // its name in reports
    void TrackAdClick(RewardedVideoType type) const;
    static Task<Answer> Explain(const QString& why); // there is no video

    // Waits a moment for one that is still on its way, and says so if there is none.
    Task<RewardedAdResult> Watch(RewardedVideoType type);

    // Never waits for one that has not loaded, and tells the player nothing. One that he has closed is `Cancelled`.
    Task<RewardedAdResult> ShowInterstitial(InterstitialType type);

    bool IsInterstitialAdsAvailable = false; // whoever paces them says so; until then none is shown
    bool WasLastInterstitialShowedSuccessfully =
        false; // whoever shows it says so, whoever offers an end of it clears it

private:
    Task<bool> WaitForVideo();

public:
    Lifetime lifetime;
};
