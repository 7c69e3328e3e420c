#pragma once

#include "engine/navigation/Controller.h"
#include "screens/doors/VideoDoor.h"

// Stands for the video of an advertiser: five seconds, and it ends as testers want it. "rewarded", "cancelled",
// "failed", "notloaded", or "slow" for one that has to be waited for.
class VideoPlaceholder {
public:
    explicit VideoPlaceholder(const QString& ending);
    ~VideoPlaceholder();

    static PanelRow Row();

private:
    Task<RewardedAdResult> Show();
    bool IsReady();
    Task<void> Load();

    RewardedAdResult _ending = RewardedAdResult::Rewarded;
    bool _isReady = false;
    bool _isLoading = false;
    const bool _isSlow;

public:
    Lifetime lifetime;
};
