#include "engine/popups/Reconnection.h"
#include "engine/ScreenTest.h"

namespace {

using Steps = std::vector<std::string>;

struct Lobby : ControllerOf<PanelView> {
    PanelName Panel() const override { return PanelName::LoadingView; }
    void OnViewLoaded() override {}
};

class ReconnectionTest : public ScreenTest {
protected:
    ReconnectionTest() {
        const auto step = [this](const char* name) {
            return [this, name] { steps.push_back(lobby->IsActive() ? "too early" : name); };
        };
        reconnection.login = {.isActive = [this] { return isLoginActive; },
                              .reconnect = step("reconnect"),
                              .logout = step("logout"),
                              .logoutAndLoginWithFacebook = step("facebook")};
        reconnection.screensClosed.Subscribe(clock.lifetime, step("forget"));
        navigation.Open(lobby);
        Frame();
    }

    std::shared_ptr<Lobby> lobby = std::make_shared<Lobby>();
    Steps steps;
    bool isLoginActive = false;
    GameService game;
    TileTransition transition{panels, stage};
    Reconnection reconnection{game, transition};
};

} // namespace

TEST_F(ReconnectionTest, AsksBeforeItConnectsAgain) {
    game.OnDisconnected.Raise();
    Play(500ms);
    auto* popup = FindView<MessageView>();
    ASSERT_TRUE(popup);
    popup->answer(static_cast<int>(Answer::Main));
    Play(300ms);
    EXPECT_TRUE(FindView<MessageView>()) << "the question stays until the curtain covers it";
    EXPECT_EQ(steps, Steps());
    Play(500ms);
    EXPECT_EQ(steps, (Steps{"forget", "reconnect"}));
    EXPECT_FALSE(FindView<MessageView>());
    EXPECT_TRUE(transition.IsActive()) << "the login opens the curtain";
}

TEST_F(ReconnectionTest, ConnectsAtOnceWhereNobodyNeedsToBeAsked) {
    isLoginActive = true;
    game.OnDisconnected.Raise();
    Play(800ms);
    EXPECT_EQ(steps, (Steps{"forget", "reconnect"}));
    steps.clear();
    isLoginActive = false;
    transition.Close();
    Play(800ms);

    reconnection.LogInAnew();
    game.OnDisconnected.Raise();
    transition.Open(); // another part of the game may use the curtain at the same time
    Play(800ms);
    EXPECT_EQ(steps, (Steps{"forget", "reconnect"}));
    steps.clear();

    game.OnDisconnected.Raise();
    Play(800ms);
    EXPECT_TRUE(FindView<MessageView>()) << "the question was only left out once";
}

TEST_F(ReconnectionTest, LeavesBehindTheCurtain) {
    int losses = 0;
    game.OnDisconnected.Subscribe(clock.lifetime, [&] { ++losses; });
    reconnection.LogoutAndLoginWithFacebook();
    Play(800ms);
    EXPECT_EQ(steps, (Steps{"forget", "facebook"}));
    EXPECT_EQ(losses, 0);

    transition.Close();
    Play(800ms);
    steps.clear();
    reconnection.Logout();
    game.OnDisconnected.Raise(); // the connection is lost in the same moment
    reconnection.LogoutAndLoginWithFacebook();
    Play(800ms);
    EXPECT_FALSE(FindView<MessageView>());
    EXPECT_EQ(steps, (Steps{"forget", "logout"})) << "one way at a time";
    game.OnDisconnected.Raise();
    Play(800ms);
    EXPECT_TRUE(FindView<MessageView>()) << "a connection that is lost later is told";
}
