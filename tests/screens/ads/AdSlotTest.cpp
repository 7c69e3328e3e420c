#include "screens/ads/AdSlot.h"

#include "sdk/core/storage/Preferences.h"
#include "sdk/platform/http/WebClient.h"
#include "standin/Standin.h"
#include "standin/platform/SimulatedAds.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

#include <random>

namespace {

constexpr AdSlotRow videos{"VIDEOS", AdKind::Rewarded, 0ms, 3};

// A network that behaves in one way, and a slot of the game.
struct Network {
    explicit Network(const char* word) : standin({.Words = {{{"ads", word}, ""}}}) {
        manager.happened.Subscribe(lifetime, [this](const AdEvent& event) { slot.OnEvent(event); });
        ads->pageClosed.Subscribe(lifetime, [this] { slot.OnAppResumed(); });
        manager.Start(7, "1.0", {"1001", "token"});
        Pass(5s);
    }

    void Pass(std::chrono::seconds time) {
        for (; time > 0s; time -= 1s)
            Frame(1s);
    }
    Task<void> Show() {
        const RewardedAdResult result = co_await slot.Show({"click_to_watch", "click_to_watch", "MainView"});
        results.push_back(result);
    }

    FrameClock clock;
    Standin standin;
    WebClient web;
    Preferences preferences;
    std::shared_ptr<SimulatedAds> ads =
        std::make_shared<SimulatedAds>(standin.games, standin.web.server.Url(), web, preferences);
    MoskManager manager{ads};
    AdSlot slot{manager, videos};
    std::vector<RewardedAdResult> results;
    Lifetime lifetime;
};

} // namespace

TEST(AdSlot, EndsEachShowingOnceWhateverTheNetworkSays) {
    struct Case {
        const char* word;
        std::vector<RewardedAdResult> results;
    };
    for (const auto& [word, results] :
         {Case{"rewarded", {RewardedAdResult::Rewarded}}, Case{"cancelled", {RewardedAdResult::Cancelled}},
          Case{"failed", {RewardedAdResult::Failed}}, Case{"lost", {RewardedAdResult::Failed}}, Case{"notloaded", {}},
          Case{"silent", {}}}) {
        Network network(word);
        ASSERT_TRUE(network.manager.IsInitialized()) << word;
        network.slot.Load();
        network.Pass(2s);
        EXPECT_EQ(network.slot.IsReady(), !results.empty()) << word;
        if (network.slot.IsReady())
            network.Show();
        network.Pass(20s);
        EXPECT_EQ(network.results, results) << word;
    }
    TakeLog();
}

// Presses, late and repeated words, ads that are gone, returns to the game and other players, in any order.
TEST(AdSlot, NeverStaysStuck) {
    std::mt19937 random(4711);
    const auto any = [&random](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    constexpr std::array words{"rewarded", "cancelled", "failed", "lost", "notoken", "silent", "notloaded"};
    for (int order = 0; order < 200; ++order) {
        Network network(words[static_cast<size_t>(any(words.size()))]);
        size_t shown = 0;
        for (int step = 0; step < 12; ++step) {
            const QString number = QString::number(7 + any(4));
            switch (any(6)) {
            case 0:
                network.slot.OnAppResumed();
                break;
            case 1:
                network.ads->received.Raise({"OnRewardedAdDismissed", number + ":1:click_to_watch:imp" + number});
                break;
            case 2:
                network.ads->received.Raise({"OnRewardedAdLoaded", number + ":imp"});
                break;
            case 3:
                network.manager.SetPlayer({QString::number(1'000 + any(3)), "token"});
                break;
            default:
                network.slot.Load();
                if (network.slot.IsReady()) {
                    network.Show();
                    ++shown;
                }
            }
            network.Pass(std::chrono::seconds(any(4)));
        }
        network.Pass(30s);
        ASSERT_EQ(network.results.size(), shown) << "order " << order;
        network.Pass(60s);
        network.slot.Load(); // there, under way, or asked for now
        ASSERT_FALSE(network.slot.LoadRequestId().isEmpty()) << "order " << order;
    }
    TakeLog();
}
