#include "game/messages/ServiceMessages.h"
#include "standin/Guest.h"

namespace {

struct FaultsTest : testing::Test {
    bool IsConnected() { return guest.game.IsConnected(); }

    FrameClock clock;
    AccountStore accounts;
    GameServer server{accounts, {}};
    Guest guest{accounts, server, "a"};
};

} // namespace

// Whatever the server does, the client notices and can log in again.
TEST_F(FaultsTest, EachEndsInALostConnection) {
    const std::vector<std::pair<const char*, std::function<void()>>> faults{
        {"dropped", [this] { server.DropConnections(); }}, {"broken off", [this] { server.BreakOff(); }},
        {"nonsense", [this] { server.SayNonsense(); }},    {"restart", [this] { server.Restart(); }},
        {"silent", [this] { server.isSilent = true; }},
    };
    for (const auto& [name, happen] : faults) {
        guest.Send(CreateTableRequest{1000, false, false, false, 1});
        ASSERT_TRUE(IsConnected()) << name;
        happen();
        Play(15s);
        EXPECT_FALSE(IsConnected()) << name;
        server.isSilent = false;
        TakeLog();
        guest.Connect();
        EXPECT_TRUE(IsConnected()) << name;
        EXPECT_TRUE(guest.Ask<FriendListResponse>(FriendListRequest())) << name;
    }
    server.isRefusing = true;
    server.DropConnections();
    guest.Connect();
    EXPECT_FALSE(IsConnected());
    TakeLog();
}

TEST_F(FaultsTest, ASlowServerAnswersInOrder) {
    server.delay = 2s;
    QStringList heard;
    guest.game.On<FriendListResponse>(guest.lifetime, [&](const auto&) { heard += "friends"; });
    guest.game.On<LobbyUpdateResponse>(guest.lifetime, [&](const auto&) { heard += "lobby"; });
    guest.game.Send(LobbyUpdateRequest());
    guest.game.Send(FriendListRequest());
    Play(1s);
    EXPECT_TRUE(heard.empty());
    Play(2s);
    EXPECT_EQ(heard, QStringList({"lobby", "friends"}));
    EXPECT_TRUE(IsConnected());
}

TEST_F(FaultsTest, ASlowServerSeatsNobodyWhoHasGone) {
    server.delay = 1s;
    guest.Send(CreateTableRequest{1000, false, false, false, 1});
    server.DropConnections();
    Frame(1s);
    EXPECT_TRUE(server.Tables().empty());
}

TEST_F(FaultsTest, NothingIsSentDuringMaintenance) {
    server.TellAll(GameNotificationResponse{{}, "Back soon"});
    Frame();
    EXPECT_FALSE(guest.Ask<FriendListResponse>(FriendListRequest()));
    server.DropConnections();
    Frame();
    guest.game.Clear();
    guest.Connect();
    EXPECT_TRUE(guest.Ask<FriendListResponse>(FriendListRequest()));
}
