#include "game/foundation/connectivity/ConnectivityService.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

TEST(ConnectivityService, TellsEachChangeOnceAndTestersMayPretend) {
    const FrameClock clock;
    auto network = NetworkReachability::NotReachable;
    ConnectivityService service([&network] { return network; });
    std::vector<bool> told;
    service.OnConnectivityStatusChanged.Subscribe(service.lifetime,
                                                  [&](bool isConnected) { told.push_back(isConnected); });
    const auto toldAfter = [&told](const std::function<void()>& change) {
        change();
        Play(50ms);
        return std::exchange(told, {});
    };
    using Told = std::vector<bool>;
    EXPECT_EQ(toldAfter([] {}), Told()) << "it counts as offline from the start";
    EXPECT_EQ(toldAfter([&] { network = NetworkReachability::ViaLocalAreaNetwork; }), Told{true});
    EXPECT_EQ(toldAfter([&] { service.SetState(true); }), Told());
    EXPECT_EQ(toldAfter([&] { service.SetState(false); }), Told{false});
    EXPECT_EQ(toldAfter([&] { service.ClearFlag(); }), Told{true});
}
