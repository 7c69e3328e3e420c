#include "app/Journey.h"
#include "app/Prompter.h"
#include "game/foundation/preferences/Prefs.h"
#include "game/lobby/PlayedGames.h"
#include "game/messages/FriendMessages.h"
#include "game/player/VipService.h"
#include "game/player/analytics/MarketingService.h"
#include "screens/doors/FriendsVisit.h"
#include "screens/friends/ChipGiftsView.h"
#include "screens/friends/FriendsView.h"
#include "screens/friends/LeaderboardPopup.h"
#include "support/ServiceWords.h"

#include <QClipboard>
#include <QGuiApplication>

namespace {

// Friends, their gifts and the best players, each row held as a whole against what the servers have told of them.
class ToldFriends : public Journey {
protected:
    ToldFriends() : Journey({.Seed = 3}) {
        application.texts.Switch("en");
        words.said = {{"leaderboard", R"({"status": 1,
            "daily_top_list": [{"name": "Elif", "rank": 1, "level": 31, "uid": -900003, "chips": 7300},
                               {"name": "Kemal", "rank": 2, "level": 32, "uid": -900002, "chips": 6200}],
            "general_top_list": [{"name": "Hasan", "rank": 1, "level": 33, "uid": -900004, "chips": 984000},
                                 {"name": "Mert", "rank": 2, "level": 34, "uid": )"
                                          + application.client.user.UserId.toUtf8() + R"(, "chips": 873000},
                                 {"name": "Nisa", "rank": 3, "level": 35, "uid": -900006, "chips": 762000}]})"},
                      {"user/friend_gift_chip/status", R"({"max_send_count": 9, "remaining_send_count": 2,
            "remaining_collect_count": 1, "gift_chip_amount": 325, "not_available_uid_list_to_send": [-900004],
            "collect_chip_from_list": [-900003, -900006]})"},
                      {"vip", R"({"user": {"point": 5600, "level": "platinum"}, "data": [
            {"level_name": "gold", "min_point": 0, "max_point": 4999, "friend_chip_collect_gift_percentage": 12},
            {"level_name": "platinum", "min_point": 5000, "max_point": 0, "friend_chip_collect_gift_percentage": 35}]})"}};
    }

    QStringList Rows(const char* field, Buttons buttons = Buttons::LeftOut) {
        Look();
        return ReadRowsFromAbove(*Root(), field, buttons);
    }

    ServiceWords words{application.standin.web};
    Prompter servers{application};
};

} // namespace

TEST_F(ToldFriends, TheBestPlayersAreThoseOfTheChosenList) {
    Tap("ui_menu_leaderboard");
    Play(500ms);
    EXPECT_EQ(words.Take({"leaderboard"}), QStringList("GET leaderboard room_id=0"));
    EXPECT_EQ(Rows("own"),
              QStringList({"1 man-wool-hat gold Hasan chip 984,000", "2 woman-big-curls gold Mert chip 873,000",
                           "3 student-square-glasses gold Nisa chip 762,000"}));
    Tap("ui_leaderboard_today");
    EXPECT_EQ(Rows("own"), QStringList({"1 woman-long-brown-hair gold Elif chip 7,300",
                                        "2 grandfather-flat-cap gold Kemal chip 6,200"}));
    finger.Tap(*RowsWith(*Root(), "name", "Kemal").at(0));
    ExpectProfileOf("-900002");
}

TEST_F(ToldFriends, InARoomItsOwnPlayersAreRankedToo) {
    EnterLobby();
    PlayersInRoomResponse room;
    room.UserMetas = {{"-900005", 41, "Defne", 5'500}, {"-900007", 42, "Umut", 4'400}};
    servers.Say(room);
    TapButton(Symbol("trophy"));
    Play(500ms);
    EXPECT_EQ(words.Take({"leaderboard"}), QStringList("GET leaderboard room_id=1"));
    Tap("ui_leaderboard_room");
    EXPECT_EQ(Rows("own"),
              QStringList({"1 woman-violet-scarf gold Defne chip 5,500", "2 woman-red-ponytail gold Umut chip 4,400"}));
}

TEST_F(ToldFriends, AreReadAsTheServersTellThem) {
    FriendListResponse list;
    const UserLocationDetail inRoom{.BasicRoomLocationDetail = BasicRoomLocationDetail{2, "Konak"}};
    list.FriendList = {
        {.UserId = "-900002", .Name = "Kemal", .Chips = 42'750, .IsOnline = true, .Level = 12},
        {.UserId = "-900003", .Name = "Elif", .Chips = 310'500, .LastSeenInSeconds = 9'000, .Level = 27},
        {.UserId = "-900004", .Name = "Hasan", .Chips = 64'200, .LastSeenInSeconds = 200'000, .Level = 5},
        {.UserId = "-900005",
         .Name = "Defne",
         .Chips = 8'900,
         .IsInTable = true,
         .IsOnline = true,
         .Level = 3,
         .UserLocationDetail = inRoom},
        {.UserId = "-900006", .Name = "Nisa", .Chips = 9'900, .LastSeenInSeconds = 300'000, .Level = 4}};
    servers.Say(list);
    const auto reports = [this] {
        return TakeReports({"view", "social"}, {"kingdom", "phylum", "class", "attribute"});
    };
    reports();
    Tap("ui_menu_friends");
    Play(1s);
    const QStringList rows{"woman-violet-scarf gold Defne Vine Garden chip 8,900 [Join]",
                           "grandfather-flat-cap gold Kemal Online chip 42,750 [Send 325 chips]",
                           "woman-long-brown-hair gold Elif 2 h ago chip 310,500 [Collect 325 chips]",
                           "man-wool-hat gold Hasan 2 d ago chip 64,200 (Send 325 chips)",
                           "student-square-glasses gold Nisa 3 d ago chip 9,900 [Collect 325 chips]"};
    EXPECT_EQ(Rows("mayGive", Buttons::Read), rows);
    EXPECT_EQ(reports(), QStringList({"chip_send_collect||friends_panel|", "click|friends_panel|0:10|5:10"}));
    Tap("ui_friends_order_level");
    EXPECT_EQ(Rows("mayGive", Buttons::Read), QStringList({rows[2], rows[1], rows[3], rows[4], rows[0]}));
    Tap("ui_friends_order_chips");
    EXPECT_EQ(Rows("mayGive", Buttons::Read), QStringList({rows[2], rows[3], rows[1], rows[4], rows[0]}));
    ASSERT_TRUE(Sees<FriendsView>());
    EXPECT_TRUE(Read(*Find<FriendsView>(Root()), Buttons::Read).endsWith(" chip-bag Invite, get 5,000 chips [Invite]"));
    Tap("ui_friends_invite");
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "There's a seat for you at Okey. Come and play a round of okey! "
                                                        + application.client.marketing.InviteURL());
    finger.Tap(*RowsWith(*Root(), "name", "Hasan").at(0));
    ExpectProfileOf("-900004");
    application.navigation.OnBack();
    Play(500ms);
    application.client.vip.SetDirty(); // as after a purchase
    Visits::Open(ChipGiftsVisit());
    WaitFor([this] { return Sees<ChipGiftsView>(); });
    Play(500ms);
    Look();
    EXPECT_EQ(
        Read(*Find<ChipGiftsView>(Root()), Buttons::Read),
        "gift vip-3 +35% Tier 3: Platinum Your VIP tier adds 35% to gifts from friends. [Collect and send] Friends "
        "woman-long-brown-hair gold Elif [Collect 325 chips] man-wool-hat gold Hasan (Send 325 chips) "
        "grandfather-flat-cap gold Kemal [Send 325 chips] student-square-glasses gold Nisa [Collect 325 chips] "
        "woman-violet-scarf gold Defne [Send 325 chips]");
    for (int i = 0; i < 3; ++i)
        PlayedGames::AddOne(application.client.prefs);
    words.said["user/friend_gift_chip/collect"] = R"({"status": true, "chip": 438})";
    words.said["user/friend_gift_chip/send"] = R"({"status": true})";
    Tap("ui_friends_collect_and_send");
    Play(500ms);
    EXPECT_EQ(words.Take({"user/friend_gift_chip/collect"}),
              QStringList("POST user/friend_gift_chip/collect receive_from_list=-900003"));
    EXPECT_EQ(words.Take({"user/friend_gift_chip/send"}),
              QStringList("POST user/friend_gift_chip/send send_to_list=-900003,-900002"));
}
