/*
 * Checks the list of friends that FriendsManager keeps from the messages of the game server:
 * fetching, sorting, locations, voice tables and blocked players. Tests send messages through
 * Tell, let frames pass and then ask the manager, or look at server.requests to see what the
 * client asked for. The list goes with a logout or the end of a tournament, while the blocked
 * players are written to prefs and outlast both the login and the manager.
 */
#include "game/social/FriendsManager.h"
#include "game/lobby/RoomTexts.h"
#include "game/lobby/RoomsManager.h"
#include "game/messages/TournamentMessages.h"

#include "standin/web/TestFacebook.h"
#include "support/Frames.h"
#include "support/OneServer.h"

#include <gtest/gtest.h>

namespace {

class FriendsManagerTest : public testing::Test {
protected:
    // Counts each update of the list from the start, so a test that checks the count has to set it
    // back to 0 first. The frame lets the connection come about before the first message.
    FriendsManagerTest() {
        friends.OnFriendListUpdated.Subscribe(lifetime, [this] { ++updates; });
        game.Connect({{"127.0.0.1", server.Port()}});
        Frame();
    }

    static Friend Player(const QString& id, int64_t chips = 0) {
        Friend player{.UserId = id, .Name = "Ali " + id, .Chips = chips, .IsOnline = true};
        return player;
    }

    // A friend counts as sitting at a table only with a known room as well, so the room and the
    // table are both filled in.
    static Friend AtTable(const QString& id, int64_t table, bool isVoice) {
        Friend player = Player(id);
        player.IsInTable = true;
        player.UserLocationDetail = UserLocationDetail{FriendRoomLocation::BasicRoom};
        player.FriendTableInfoDetail = FriendTableInfoDetail{table, isVoice, 1};
        return player;
    }

    // An error other than 0 makes the answer a refusal.
    void Answer(const std::vector<Friend>& list, int32_t error = 0) { Tell(FriendListResponse{{0, error}, list, 0}); }
    // Two frames give the message time to arrive and its effects time to happen before the test
    // looks.
    template <class Message> void Tell(const Message& message) {
        server.Tell(message);
        Frame();
        Frame();
    }

    QStringList Order() {
        QStringList ids;
        for (const Friend& each : friends.FriendsList())
            ids += each.UserId;
        return ids;
    }

    // The friend "-1" has to be in the list, as the result of Find is used unchecked.
    QString Place() const { return RoomTexts::PlaceOf(*friends.Find("-1"), rooms); }

    // The order matters: the managers further down take references to the members above them, and
    // members are built from top to bottom.
    FrameClock clock;
    OneServer server;
    WebClient webClient;
    ServerSettings settings;
    WebService web{webClient, settings};
    Prefs prefs{""};
    FacebookManager facebook{prefs};
    GameService game;
    CurrentUser user;
    LoginEvents login;
    UserProfilePreferencesManager profiles{login, game, web, facebook, user};
    FriendsManager friends{login, game, prefs, profiles};
    RoomsManager rooms{game};
    int updates = 0;
    // Declared last and so destroyed first, before the counter and the managers that its
    // subscriptions use.
    Lifetime lifetime;
};

} // namespace

TEST_F(FriendsManagerTest, WhoeverAsksGetsTheSameAnswer) {
    const Task<bool> first = friends.FetchFriendListIfAvailable();
    // Asked while the first request is still waiting, this joins it: one request goes out, and its
    // single answer ends both tasks, even though it is a refusal.
    const Task<bool> second = friends.FetchFriendListIfAvailable();
    Frame();
    EXPECT_EQ(std::ranges::count(server.requests, FriendListRequest::Code), 1);
    Answer({}, 1);
    EXPECT_TRUE(first.HasEnded() && second.HasEnded());
    const Task<bool> again = friends.FetchFriendListIfAvailable(); // a refusal is not for ever
    Frame();
    Answer({Player("-2")});
    EXPECT_TRUE(again.HasEnded());
    EXPECT_TRUE(friends.IsUserFriend("-2"));
    EXPECT_TRUE(friends.HasVoiceChatRoomsFetched()) << "nobody talks";
    // The list is there now, so this asks nothing, and the count stays at 2: the first request and
    // the one after the refusal.
    friends.FetchFriendListIfAvailable();
    Frame();
    EXPECT_EQ(std::ranges::count(server.requests, FriendListRequest::Code), 2);

    friends.FetchFriendListIfAvailable();
    // Leaving a tournament empties the list, so the next fetch makes the third request.
    Tell(TournamentExitResponse());
    EXPECT_FALSE(friends.IsUserFriend("-2")) << "it has to be fetched anew";
    friends.FetchFriendListIfAvailable();
    Frame();
    EXPECT_EQ(std::ranges::count(server.requests, FriendListRequest::Code), 3);
}

TEST_F(FriendsManagerTest, StandInTheChosenOrder) {
    Friend away = Player("-3", 5);
    away.IsOnline = false;
    away.LastSeenInSeconds = 20;
    Friend longAway = away;
    longAway.UserId = "-4";
    longAway.LastSeenInSeconds = 4'000;
    longAway.Level = 9;
    Answer({longAway, away, Player("-1", 30), Player("-2", 20), AtTable("-5", 7, false)});
    // A friend at a table comes first, then those online, then those away, the one seen 20 seconds
    // ago before the one seen 4000 seconds ago.
    EXPECT_EQ(Order(), QStringList({"-5", "-2", "-1", "-3", "-4"}));
    friends.SetSortType(FriendSortType::Chip);
    // The most chips come first: 30, 20, 5, 5, 0. The friend at the table loses the lead, as that
    // counts only in the order by Online.
    EXPECT_EQ(Order(), QStringList({"-1", "-2", "-3", "-4", "-5"}));
    friends.SetSortType(FriendSortType::Level);
    EXPECT_EQ(Order().front(), "-4");
    friends.SetSortType(FriendSortType::Online);
    // Going offline moves "-2" among those away, where its 70 seconds fall between the 20 and the
    // 4000 of the others.
    Tell(FriendStatusUpdateResponse{{}, 3, {{"-2", false}}});
    EXPECT_EQ(Order(), QStringList({"-5", "-1", "-3", "-2", "-4"})) << "last seen 70 seconds ago";
    // The number is the 3 from the message, not a count over the list, which would now give 2.
    EXPECT_EQ(friends.OnlineFriendCount(), 3);
}

TEST_F(FriendsManagerTest, FollowWhatTheServerSays) {
    Answer({Player("-1"), Player("-2")});
    UserLocationDetail risky{FriendRoomLocation::RiskyRoom};
    Tell(FriendLocationUpdateResponse{{}, "-1", true, true, risky, {}});
    EXPECT_TRUE(friends.Find("-1")->IsInTable);
    EXPECT_EQ(Place(), Localization::Localized("room_name_risky_game"));
    // A room number that the client does not know must not break it: the friend is shown as merely
    // online, and the number goes to the log.
    Tell(
        FriendLocationUpdateResponse{{}, "-1", true, true, UserLocationDetail{static_cast<FriendRoomLocation>(9)}, {}});
    EXPECT_FALSE(friends.Find("-1")->IsInTable) << "in a room that this client does not know";
    EXPECT_EQ(Place(), Localization::Localized("friend_online"));
    EXPECT_TRUE(TakeLog().join(' ').contains("RoomLocation: 9"));
    // The message brings the room's own name, which is shown only until the rooms manager knows
    // the id 4. From then on the translated name is used.
    UserLocationDetail classic;
    classic.BasicRoomLocationDetail = BasicRoomLocationDetail{4, "Konak"};
    Tell(FriendLocationUpdateResponse{{}, "-1", true, true, classic, {}});
    EXPECT_EQ(Place(), "Konak");
    RoomInfoUpdateResponse known;
    known.Rooms.emplace_back().RoomId = 4;
    Tell(known);
    EXPECT_EQ(Place(), Localization::Localized("room_name_4")) << "in the player's language";

    EXPECT_EQ(RoomTexts::SignOf(*friends.Find("-1")), QString());
    // Differs from the message before only in the details of the table, and these alone bring the
    // sign.
    Tell(FriendLocationUpdateResponse{{}, "-1", true, true, classic, FriendTableInfoDetail{7, true, 4}});
    EXPECT_EQ(RoomTexts::SignOf(*friends.Find("-1")), QString("voice")) << "the player can go there and talk";

    // Changes only the friend that it names: "-1" does not get the feature.
    UserInfoUpdateResponse update;
    update.UserId = "-2";
    update.Chips = 900;
    update.GameFeatures = {{"social_package", 60}};
    Tell(update);
    EXPECT_EQ(friends.Find("-2")->Chips, 900);
    EXPECT_TRUE(friends.HasFriendAFeature("-2", "social_package"));
    EXPECT_FALSE(friends.HasFriendAFeature("-1", "social_package"));

    // The number after the header says whether the other player agreed: with 0 nobody is added,
    // with 1 the friend joins the list.
    Tell(AddFriendResponse{{}, 0, Player("-3")});
    EXPECT_FALSE(friends.IsUserFriend("-3")) << "the other player has refused";
    profiles.UpdateUserNickname("-3", "Abi");
    // AnswerOf words the two outcomes differently, so the player can tell a refusal from a new
    // friend.
    EXPECT_NE(friends.AnswerOf({{}, 1, Player("-3")}), friends.AnswerOf({{}, 0, Player("-3")}));
    Tell(AddFriendResponse{{}, 1, Player("-3")});
    Tell(RemoveFriendResponse{{}, "-1"});
    EXPECT_EQ(Order(), QStringList({"-3", "-2"}));
    login.loggedOut.Raise();
    EXPECT_TRUE(Order().isEmpty());
}

TEST_F(FriendsManagerTest, VoiceTablesCountUntilTheNextAnswer) {
    Answer({AtTable("-1", 7, true), AtTable("-2", 7, true), AtTable("-3", 8, true), AtTable("-4", 9, false)});
    // The list alone sets off a request for the voice tables, without a call from the test.
    EXPECT_EQ(std::ranges::count(server.requests, FetchTableInfoListRequest::Code), 1);
    EXPECT_FALSE(friends.HasVoiceChatRoomsFetched());
    EXPECT_EQ(friends.VoiceChatRoomsRefreshInterval(), 1s) << "never in each frame";
    TableStatus table;
    table.TableId = 7;
    // The answer covers table 7 with its two friends. Table 8 is missing from it, so "-3" has no
    // status, and that is logged.
    table.Users = {{"-1", "Ali"}, {"-2", "Ece"}};
    Tell(FetchTableInfoListResponse{{}, {table}});
    ASSERT_TRUE(friends.GetFriendTableStatus("-2"));
    EXPECT_EQ(friends.GetFriendTableStatus("-2")->TableId, 7);
    EXPECT_FALSE(friends.GetFriendTableStatus("-3"));
    EXPECT_TRUE(TakeLog().join(' ').contains("-3"));
    // Asking again leaves the known tables in place until the next answer comes, so nothing
    // vanishes in between.
    friends.FetchFriendsVoiceChatTableStatusList();
    Frame();
    EXPECT_TRUE(friends.HasVoiceChatRoomsFetched());
    EXPECT_TRUE(friends.GetFriendTableStatus("-1"));
    // An answer with an error clears the statuses, although it carries the same table.
    Tell(FetchTableInfoListResponse{{0, 1}, {table}});
    EXPECT_FALSE(friends.GetFriendTableStatus("-1"));
}

// Kept on this device, whoever plays here; the server is told of each player that it does not know to be blocked.
TEST_F(FriendsManagerTest, BlockedPlayersStayBlocked) {
    // Blocking twice keeps one entry on the device but tells the server both times.
    friends.BlockUser("-7");
    friends.BlockUser("-7");
    EXPECT_EQ(prefs.GetData<std::vector<QString>>("PrefKeyBlockedUsers").size(), 1);
    Frame();
    const auto sent = [this] { return std::ranges::count(server.requests, BlockFriendRequest::Code); };
    EXPECT_EQ(sent(), 2);
    LoginResponse answer;
    // The server gives the ids as numbers, while the manager is asked with strings. "-8" gets
    // blocked on the device too, and the logout, which empties the list of friends, leaves both
    // blocked.
    answer.BlockedFriends = {-7, -8};
    Tell(answer);
    EXPECT_EQ(sent(), 3) << "only the player whom the server has not heard of";
    login.loggedOut.Raise();
    EXPECT_TRUE(friends.IsUserBlocked("-7") && friends.IsUserBlocked("-8"));
    friends.UnblockUser("-7");
    EXPECT_FALSE(friends.IsUserBlocked("-7"));
    // A new manager on the same prefs shows that unblocking is saved as well, not just held in
    // memory.
    EXPECT_FALSE(FriendsManager(login, game, prefs, profiles).IsUserBlocked("-7"));
    TakeLog();
}

TEST_F(FriendsManagerTest, TheServerHearsWhomThePlayerMeansAndWhatHeWants) {
    QByteArrayList heard;
    // Notes each request as JSON and answers none, so the expected list holds exactly what the
    // client sends by itself.
    server.answer = [&](const Envelope& request) {
        heard += request.Json();
        return std::vector<Envelope>();
    };
    friends.AddFriend("-5", "50");
    friends.RemoveFriend("-6");
    friends.BlockUser("-7");
    friends.UnblockUser("-8");
    Frame();
    // Blocking and unblocking are the same request with true or false, and unblocking is sent
    // although "-8" was not blocked in this test. The ids go out as numbers, except in
    // RemoveFriendRequest, which keeps the string.
    EXPECT_EQ(heard,
              QByteArrayList({Envelope::Of(AddFriendRequest{-5}).Json(), Envelope::Of(RemoveFriendRequest{"-6"}).Json(),
                              Envelope::Of(BlockFriendRequest{-7, true}).Json(),
                              Envelope::Of(BlockFriendRequest{-8, false}).Json()}));
    heard.clear();
    Answer({AtTable("-1", 7, true), AtTable("-2", 8, false), AtTable("-3", 9, true)});
    // Table 8 has no voice chat and is left out, so one request asks for 7 and 9 only.
    EXPECT_EQ(heard, QByteArrayList{Envelope::Of(FetchTableInfoListRequest{{7, 9}}).Json()});
}

TEST_F(FriendsManagerTest, ManyChangesInAFrameAreOne) {
    std::vector<Friend> many;
    // The remainder gives each friend a different number of chips in a mixed order: 7919 for the
    // first, 5831 for the second.
    for (int i = 1; i <= 2'000; ++i)
        many.push_back(Player(QString::number(-i), i * 7'919 % 10'007));
    Answer(many);
    // The answer has raised the event already, and only the updates after it are to be counted.
    updates = 0;
    int moves = 0;
    friends.OnFriendLocationUpdated.Subscribe(lifetime, [&] { ++moves; });
    // All 100 messages are sent before a frame passes, so they reach the client together. Each
    // event may then be raised only once, or a big list would be sorted and drawn again for every
    // friend that moves.
    for (int i = 1; i <= 100; ++i)
        server.Tell(FriendLocationUpdateResponse{{}, QString::number(-i), i % 2 == 0, false, {}, {}});
    Frame();
    Frame();
    EXPECT_EQ(updates, 1);
    EXPECT_EQ(moves, 1);
    EXPECT_EQ(Order().size(), 2'000);
}
