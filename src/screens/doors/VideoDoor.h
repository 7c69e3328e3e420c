#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/NamedEnum.h"
#include "sdk/core/Single.h"
#include "sdk/core/Task.h"

NAMED_ENUM(RewardedVideoType, MainView, WatchAndEarn, WatchAndPlay, DailyBonus)
NAMED_ENUM(RewardedAdResult, NotLoaded, Failed, Cancelled, Rewarded, CcpaNotAllowed)

// Short videos that bring the player something. Whoever has them fills the functions; without them nobody offers one.
class VideoDoor : public Single<VideoDoor> {
public:
    std::function<bool()> isReady = [] { return false; };
    std::function<Task<RewardedAdResult>(RewardedVideoType type)> show;
    Event<> loaded; // one more is ready

    bool HasVideos() const { return bool(show); }

    // Waits a moment for one that is still on its way, and says so if there is none.
    Task<RewardedAdResult> Watch(RewardedVideoType type);

private:
    Task<void> WaitForVideo();

public:
    Lifetime lifetime;
};
