/*
 * Drives a RoomsManager through a GameService connected to a local server object, so a test speaks
 * by sending messages and then reads what the manager remembers. The fixture has connected and
 * logged in with three rooms before a test body runs. The tests cover the current room, the risky
 * room across a new login, and the requests for user counts while somebody watches the lobby.
 */
#include "game/lobby/RoomsManager.h"

#include "game/messages/TableMessages.h"
#include "support/Frames.h"
#include "support/OneServer.h"

#include <gtest/gtest.h>

namespace {

Room RoomOf(int64_t id, int64_t leastStake) {
    Room room;
    room.RoomId = id;
    room.MinCost = static_cast<int32_t>(leastStake);
    return room;
}

class RoomsManagerTest : public testing::Test {
protected:
    // All members exist before this body runs, so rooms is already attached to game when the login
    // arrives. The wait for the peer ends after 100 frames, so a failed connection cannot hang the
    // test.
    RoomsManagerTest() {
        server.answer = [](const Envelope& request) {
            return request.Code == PingRequest::Code ? std::vector{Envelope::Of(PingResponse())}
                                                     : std::vector<Envelope>();
        };
        game.Connect({{"127.0.0.1", server.Port()}});
        for (int i = 0; i < 100 && !server.peer; ++i)
            Frame();
        LoginResponse login;
        login.Rooms = {RoomOf(1, 500), RoomOf(BaseRoom::VipRoomId, 2'000), RoomOf(BaseRoom::SocialRoomId, 100)};
        Tell(login);
    }
    // Two frames pass after sending, so the message has been handled when the call returns.
    template <class Message> void Tell(const Message& message) {
        server.Tell(message);
        Frame();
        Frame();
    }

    FrameClock clock;
    OneServer server;
    GameService game;
    RoomsManager rooms{game};
};

} // namespace

TEST_F(RoomsManagerTest, KnowsWhereThePlayerIs) {
    EXPECT_EQ(rooms.GetLowerRoomBet(), 100);
    EXPECT_FALSE(rooms.CurrentRoom());
    JoinRoomResponse joined;
    joined.RoomId = 1;
    joined.ErrorCode = 1;
    Tell(joined);
    EXPECT_FALSE(rooms.CurrentRoom()) << "the player was not let in";
    joined.ErrorCode = 0;
    Tell(joined);
    ASSERT_TRUE(rooms.CurrentRoom());
    LobbyUpdateResponse update;
    // Room 999 is in no list; its entry must not disturb the count for room 1.
    update.RoomStatusList = {{1, 77}, {999, 5}};
    Tell(update);
    EXPECT_EQ(rooms.CurrentRoom()->Users, 77);

    const RoomPtr kept = rooms.CurrentRoom();
    int updates = 0;
    rooms.RoomInfoUpdated.Subscribe(rooms.lifetime, [&] { ++updates; });
    RoomInfoUpdateResponse info;
    // This list replaces the one from the login. Room 1 is missing from it, so the player has no
    // current room, while the pointer in kept still holds the old object with its 77 users. The
    // huge round limit comes out of GetMaxRound as 100.
    info.Rooms = {RoomOf(2, 0), RoomOf(3, 50), RoomOf(4, 50), RoomOf(5, 50)};
    info.Rooms.front().MaxRound = std::numeric_limits<int32_t>::max();
    Tell(info);
    EXPECT_EQ(updates, 1);
    EXPECT_FALSE(rooms.CurrentRoom()) << "it is gone";
    EXPECT_EQ(kept->Users, 77) << "a table still shows it";
    EXPECT_EQ(rooms.GetMaxRound(), 100);
    EXPECT_EQ(rooms.GetLowerRoomBet(), 0);
}

TEST_F(RoomsManagerTest, RemembersOnlyTheRoomOfTheTableToWhichThePlayerComesBack) {
    // A case joins a room, then logs in again. The fixture's login had no user id, so "" is the
    // same player and "another" is a new one. The last case repeats the player of the case before
    // it, yet room 1 is not kept as a risky room.
    const struct {
        int64_t room;
        UserLocation location;
        const char* player;
        bool isKept;
    } cases[]{
        {102, UserLocation::Table, "", true},
        {102, UserLocation::Main, "", false},
        {102, UserLocation::Table, "another", false},
        {1, UserLocation::Table, "another", false},
    };
    RiskyEnterResponse lobby;
    lobby.RiskyRooms.emplace_back().RoomId = 102;
    Tell(lobby);
    for (const auto& [room, location, player, isKept] : cases) {
        SCOPED_TRACE(testing::Message() << room << " " << NameOf(location).toStdString() << " " << player);
        JoinRoomResponse joined;
        joined.RoomId = room;
        Tell(joined);
        LoginResponse login;
        login.Rooms = {RoomOf(1, 500)};
        login.Location = location;
        login.User.UserId = player;
        Tell(login);
        EXPECT_EQ(rooms.CurrentRiskyRoom() != nullptr, isKept);
        EXPECT_FALSE(rooms.CurrentRoom());
    }
}

TEST_F(RoomsManagerTest, AsksForTheCountsWhileTheyAreSeen) {
    const auto asked = [this](std::chrono::seconds time) {
        server.requests.clear();
        Play(time);
        return std::ranges::count(server.requests, LobbyUpdateRequest::Code);
    };
    EXPECT_EQ(asked(30s), 0);
    // Two watchers overlap. Dropping the first handle must not stop the requests that the second
    // still needs.
    Undo lobby = rooms.StartUpdatingLobby();
    Undo menu = rooms.StartUpdatingLobby();
    lobby = {}; // it closes after the other has opened
    EXPECT_EQ(asked(31s), 3);
    menu = {};
    EXPECT_EQ(asked(30s), 0);
}
