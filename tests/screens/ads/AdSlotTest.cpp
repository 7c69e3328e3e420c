#include "screens/ads/AdSlot.h"

#include "game/player/CurrentUser.h"
#include "game/player/analytics/Analytics.h"
#include "sdk/analytics/AnalyticsService.h"
#include "standin/AdNetwork.h"
#include "support/HeardReports.h"

#include <random>

namespace {

constexpr AdSlotRow videos{"VIDEOS", AdKind::Rewarded, 0ms, 3};

struct Network : AdNetwork {
    explicit Network(const char* word) : AdNetwork(word) {
        manager.happened.Subscribe(lifetime, [this](const AdEvent& event) { slot.OnEvent(event); });
        ads->pageClosed.Subscribe(lifetime, [this] { slot.OnAppResumed(); });
        Start();
        Pass(5s);
    }

    Task<void> Show() {
        const RewardedAdResult result = co_await slot.Show({"MainView", "click_to_watch"});
        results.push_back(result);
    }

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
        EXPECT_EQ(network.slot.IsReady(), !results.empty()) << "the next one is loaded: " << word;
    }
    TakeLog();
}

TEST(AdSlot, TriesAgainWhatCouldNotBeLoaded) {
    Network network("rewarded");
    DeviceInfo device(network.preferences, "okey", "1.0.0");
    const CurrentUser user;
    HeardReports telemetry{{"kingdom", "phylum", "class", "family", "value"}};
    AnalyticsService engine{{}, telemetry, network.preferences, device};
    const Analytics analytics(engine, telemetry, user, device);
    network.manager.Pause(); // the networks say nothing
    network.slot.Load();
    network.Pass(65s);
    network.manager.Resume();
    EXPECT_FALSE(network.slot.IsReady());
    network.Pass(20s);
    EXPECT_TRUE(network.slot.IsReady());
    EXPECT_EQ(telemetry.said,
              QStringList({"rewarded|ad_request||:VIDEOS|99", "rewarded|ad_request_fail||:VIDEOS|0",
                           "rewarded|ad_request||:VIDEOS|99", "rewarded|ad_request_success||:VIDEOS|99"}));
    TakeLog();
}

TEST(AdSlot, WaitsForAnAdThatCoversTheGameAndForNoOther) {
    for (const bool isCovered : {true, false}) {
        Network network("rewarded");
        TaskSource<int> choice;
        network.ads->show = [&choice](AdPage) { return choice.GetTask(); };
        network.slot.Load();
        network.Pass(2s);
        network.Show();
        network.Pass(1s);
        if (isCovered)
            network.slot.OnAppPaused();
        Frame(4min); // on a phone the whole time away is one frame
        EXPECT_EQ(network.results.empty(), isCovered);
        choice.Set(0);
        network.Pass(2s);
        EXPECT_EQ(network.results, std::vector{isCovered ? RewardedAdResult::Rewarded : RewardedAdResult::Failed});
    }
    TakeLog();
}

TEST(AdSlot, LoadsAnewWhatHasBecomeTooOld) {
    Network network("rewarded");
    network.slot.Load();
    network.Pass(2s);
    const QString first = network.slot.LoadRequestId();
    network.Pass(65s);
    network.slot.Load();
    EXPECT_EQ(network.slot.LoadRequestId(), first) << "a loaded slot does not load again";
    network.manager.Create(AdKind::Rewarded, videos.Name).Ask("hide"); // the network has thrown the ad away
    EXPECT_FALSE(network.slot.IsReady());
    network.slot.Load();
    network.Pass(2s);
    EXPECT_TRUE(network.slot.IsReady());
    TakeLog();
}

// Presses, late and repeated events, ads that are gone, returns to the game and other players, in any order.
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
        network.slot.Load(); // an ad is ready, loading, or requested now
        ASSERT_FALSE(network.slot.LoadRequestId().isEmpty()) << "order " << order;
    }
    TakeLog();
}
