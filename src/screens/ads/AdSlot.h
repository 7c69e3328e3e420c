#pragma once

#include "screens/doors/VideoDoor.h"
#include "sdk/ads/MoskManager.h"
#include "sdk/core/Timer.h"

// What tells the slots apart.
struct AdSlotRow {
    const char* Name;
    AdKind Kind;
    std::optional<std::chrono::milliseconds> Again{}; // after one was closed; never if there is none
    int32_t MostTries = std::numeric_limits<int32_t>::max();
    std::chrono::milliseconds LongestStart = 10s; // until it appears
};

// Why an ad is shown: "MainView", and "click_to_watch" in reports.
struct AdOccasion {
    QString Type;
    QString Class;
};

// Keeps one slot loaded, and shows what it holds. Whatever the SDK says or does not say, each showing ends once.
class AdSlot {
public:
    AdSlot(MoskManager& ads, const AdSlotRow& row);

    bool IsReady() const { return _state == State::Loaded && _ads.IsAvailable(row.Kind, row.Name); }
    void Load(); // unless it is under way or there
    void Rest(); // until it is loaded again
    Task<RewardedAdResult> Show(AdOccasion occasion);

    void OnEvent(const AdEvent& event);
    void OnAppPaused();
    void OnAppResumed(); // the player is back
    void OnRevenue(const AdImpressionDetails& impression, const AdRevenueDetails& revenue);

    const QString& LoadRequestId() const { return _loadRequestId; }

    const AdSlotRow row;
    Event<> loaded;
    Event<> appeared;

private:
    enum class State { Empty, Loading, Loaded, Showing };

    void OnFailedToLoad();
    void OnFailedToDisplay();
    void Clear();
    void LoadAfter(std::chrono::milliseconds wait) {
        _next.Start(wait, [this] { Load(); });
    }
    void End(RewardedAdResult result);
    void Track(const char* phase, const QString& rewardedClass = {}, int64_t value = 99) const;

    MoskManager& _ads;
    State _state = State::Empty;
    bool _hasAppeared = false;
    int32_t _tries = 0;
    QString _loadRequestId; // ties the reports of one load together
    QString _network;
    AdOccasion _occasion;
    std::unique_ptr<TaskSource<RewardedAdResult>> _end;
    Timer _limit; // for what the SDK owes an answer to
    Timer _next;

public:
    Lifetime lifetime;
};
