#include "app/Journey.h"
#include "app/Prompter.h"
#include "engine/popups/InfoBar.h"
#include "game/messages/FriendMessages.h"
#include "game/messages/ProfileMessages.h"
#include "game/messages/TableMessages.h"
#include "game/messages/TournamentMessages.h"
#include "game/player/VipService.h"
#include "game/social/Catalogues.h"
#include "screens/doors/ProfileVisit.h"
#include "screens/profile/ProfileView.h"
#include "support/ServiceWords.h"

namespace {

// The servers tell of players who have done a lot. What stands on each page is held against that as a whole.
class ToldProfile : public Journey {
protected:
    ToldProfile() : Journey({.Seed = 3}) {
        application.texts.Switch("en");
        words.said = {{"asset/achievements", R"({"hash": "n", "achievements": [
                {"id": 4, "type": 1, "title": "achievement_games_title", "description": "achievement_games_description",
                    "image": "daily-guest-bronze", "limit": 20, "reward": 1100},
                {"id": 9, "type": 3, "title": "achievement_trophy_title", "description": "achievement_trophy_description",
                    "image": "tournament-gold", "limit": 3, "reward": 90000},
                {"id": 5, "type": 1, "title": "achievement_wins_title", "description": "achievement_wins_description",
                    "image": "first-win-bronze", "limit": 8, "reward": 1200},
                {"id": 6, "type": 1, "title": "achievement_chat_title", "description": "achievement_chat_description",
                    "image": "tea-friend-bronze", "limit": 30, "reward": 1300},
                {"id": 7, "type": 2, "title": "achievement_team_title", "description": "achievement_team_description",
                    "image": "team-spirit-silver", "limit": 50, "reward": 14000}]})"},
                      {"asset/gifts", R"({"hash": "n", "gifts": [
                {"id": 2, "title": "gift_tea", "image": "tea-glass", "price": 110, "category": 1},
                {"id": 3, "title": "gift_simit", "image": "simit", "price": 220, "category": 2},
                {"id": 4, "title": "gift_kite", "image": "kite", "price": 330, "category": 4},
                {"id": 5, "title": "gift_rose", "image": "rose", "price": 440, "category": 5},
                {"id": 6, "title": "gift_coffee", "image": "turkish-coffee", "price": 60000, "category": 1},
                {"id": 7, "title": "gift_crown", "image": "crown", "price": 550, "category": 6}]})"},
                      {"league/seasons", R"({"league_seasons": {
                "champ_101": [{"season_id": 21, "league_number": 1, "league_group_id": 2, "league_grade_number": 3, "rank": 14,
                               "is_season_active": true},
                              {"season_id": 20, "league_number": 1, "league_group_id": 3, "league_grade_number": 4, "rank": 15,
                               "has_reward_granted": true}],
                "risky_101": [{"season_id": 22, "league_group_id": 4, "league_grade_number": 5, "rank": 16}],
                "risky_51": [{"season_id": 23, "league_group_id": 1, "league_grade_number": 6, "rank": 17}],
                "spin_wheel": [{"season_id": 24, "league_group_id": 0, "league_grade_number": 7, "rank": 18}],
                "express": [{"season_id": 25, "league_group_id": 2, "league_grade_number": 8, "rank": 19}]}})"},
                      {"vip", R"({"user": {"point": 5600, "level": "platinum"}, "data": [
                {"level_name": "gold", "min_point": 0, "max_point": 4999, "level_bonus_gift_percentage": 12},
                {"level_name": "platinum", "min_point": 5000, "max_point": 0, "level_bonus_gift_percentage": 35}]})"}};
        Catalogues& lists = application.client.catalogues;
        lists.gifts.SetHash("n"); // as a login does
        lists.achievements.SetHash("n");
        lists.gifts.Refresh();
        lists.achievements.Refresh();
        Play(100ms);
    }

    template <class Profile = UserProfile> static Profile Told(const QString& userId) {
        Profile user;
        user.UserId = userId;
        if constexpr (requires { user.Xid; })
            user.Xid = 777;
        user.Name = "Gönül Ay";
        user.Chips = 1'286'450;
        user.Tickets = 44;
        user.Level = 27;
        user.CreateDate = 1'710'400'000'000; // 14 March 2024
        user.GameCount = 1'200;
        user.WinCount = 300;
        user.RiskyGameCount = 400;
        user.RiskyWinCount = 160;
        user.Tournament = TournamentInfo{{{27, 2}, {26, 3}, {28, 12}, {32, 5}}, 2602};
        return user;
    }
    void Open(const ProfileVisit& visit) {
        const QString id = visit.UserId.isEmpty() ? application.client.user.UserId : visit.UserId;
        FetchUserInfoResponse answer{{}, Told(id), {{5, 9}, {{13, 4}, {26, 7}}}};
        answer.User.Vorid51GameCount = 80;
        answer.User.Vorid51WinCount = 44;
        Prompter servers{application};
        servers.Say(answer);
        servers.Say(TournamentFetchUserInfoResponse{{}, Told<TournamentUserProfile>(id), answer.Achievement});
        Visits::Open(visit);
        WaitFor([this] { return Sees<ProfileView>() && Find<ProfileView>(Root())->State().isThere; });
        Play(500ms);
    }
    QString Person() { return ReadRows(*Root(), "person", Buttons::Read).join('|'); }
    QString Page() { return ReadRows(*Root(), "profile", Buttons::Read).join(""); } // the others are out of sight
    QString Page(const char* tab) {
        Tap(tab);
        Look();
        return Page();
    }
    QStringList Pages(const std::vector<const char*>& tabs) {
        QStringList pages;
        for (const char* tab : tabs)
            pages += Page(tab);
        return pages;
    }
    QStringList Reports() { return TakeReports({"other_profile"}, {"kingdom", "phylum", "family"}); }
    Account& Self() { return *application.standin.accounts.Find(application.client.user.UserId.toLongLong()); }

    const QString statistics = "25% Classic 25% Win rate Games played 1,200 Games won 300 "
                               "40% Risky 40% Win rate Games played 400 Games won 160 ";
    const QString trophies =
        "Tournament trophies tournament-medal-veteran-gold 2 Veteran "
        "tournament-medal-experienced-silver 3 Experienced tournament-medal-amateur-gold 12 Amateur "
        "tournament-medal-professional-gold 5 Professional"; // gold is the shade of one to be won
    ServiceWords words{application.standin.web};
};

} // namespace

TEST_F(ToldProfile, OfThePlayerIsReadAsTheServersTellIt) {
    UserInfoUpdateResponse progress = Self().ToUpdate();
    progress.Exp = 62;
    progress.LevelExperience = 2'040;
    progress.RequiredExperienceForNextLevel = 3'290;
    progress.NextLevelPrize = 28'000;
    application.standin.games.TellAll(progress);
    application.client.vip.SetDirty(); // as after a purchase
    Play(1s);
    Open({});
    EXPECT_EQ(Person(), "woman-big-curls gold 27 Gönül Ay chip 1,286,450 Member since 14-03-2024");
    EXPECT_EQ(Page(), statistics + "55% 51 55% Win rate Games played 80 Games won 44 " + trophies);
    EXPECT_EQ(Page("ui_profile_tab_achievements"),
              "* (Bronze 1/3) [Silver 0/1] [Gold 1/1] [65% daily-guest-bronze Regular 65% 13/20 chip 1,100] "
              "[100% first-win-bronze Skilled hands 100% chip 1,200] "
              "[0% tea-friend-bronze Life of the table 0% 0/30 chip 1,300]");
    TapButton("Silver 0/1");
    Look();
    EXPECT_EQ(Page(), "[Bronze 1/3] * (Silver 0/1) [Gold 1/1] "
                      "[52% team-spirit-silver In tune 52% 26/50 chip 14,000]");
    TapButton("In tune"); // turns it over
    Play(500ms);
    EXPECT_TRUE(Page().endsWith("[52% Team games won: 50. Reward: 14,000 chips]"));
    EXPECT_EQ(Page("ui_profile_tab_frames"),
              "(woman-big-curls gold Chosen) (woman-big-curls ruby Social Pack) [woman-big-curls silver Choose] "
              "[woman-big-curls teal Choose] (woman-big-curls flame Tournament) (woman-big-curls champions Champions)");
    Tap("ui_profile_tab_level");
    Play(4s);
    EXPECT_EQ(Page(), "27 1,250 XP to the next level. 62% 2,040 XP 27 28 chip 28,000 "
                      "vip-crown-platinum Tier 3: Platinum +35%");
    progress.RequiredExperienceForNextLevel = progress.NextLevelPrize = 0;
    application.standin.games.TellAll(progress);
    Tap("ui_profile_tab_frames");
    TapIn("id", 3, "Choose"); // the teal one
    Play(300ms);
    EXPECT_TRUE(Person().startsWith("woman-big-curls teal 27 "));
    application.navigation.OnBack();
    Play(500ms);
    Open({.Options = {.UserLevelShouldOpen = true}});
    EXPECT_EQ(Page(), "27 You've reached the top level. Well played!");
}

TEST_F(ToldProfile, OfAFriendIsReadAsTheServersTellIt) {
    Open({.UserId = "-900004", .Options = {.EnableSendGiftButton = true}});
    EXPECT_EQ(Person(), "man-wool-hat gold 27 Gönül A. chip 1,286,450 Member since 14-03-2024 [Remove friend] [Block]");
    EXPECT_EQ(Page(), statistics + "55% 51 55% Win rate Games played 80 Games won 44 " + trophies);
    EXPECT_EQ(Pages({"ui_profile_tab_gifts", "ui_gifts_food", "ui_gifts_fun", "ui_gifts_heart", "ui_gifts_lasting"}),
              QStringList({"* (Drinks) [Food] [Fun] [From the heart] [Lasting] [tea-glass Tea chip 110] "
                           "(turkish-coffee Turkish coffee chip 60,000)",
                           "[Drinks] * (Food) [Fun] [From the heart] [Lasting] [simit Simit chip 220]",
                           "[Drinks] [Food] * (Fun) [From the heart] [Lasting] [kite Kite chip 330]",
                           "[Drinks] [Food] [Fun] * (From the heart) [Lasting] [rose Rose chip 440]",
                           "[Drinks] [Food] [Fun] [From the heart] * (Lasting) [crown Crown chip 550]"}));
    EXPECT_EQ(
        Pages({"ui_profile_tab_leagues", "ui_menu_risky", "51_card_title", "ui_menu_wheel", "ui_menu_express"}),
        QStringList({"* (Classic) [Risky] [51] [Wheel] [The Express] "
                     "Season 21 league-classic-gold Masters - 3 14 Season 20 league-classic-silver Experts - 4 15",
                     "[Classic] * (Risky) [51] [Wheel] [The Express] "
                     "Season 22 league-risky-bronze Amateurs - 5 16",
                     "[Classic] [Risky] * (51) [Wheel] [The Express] "
                     "Season 23 league-vorid-diamond Legends - 6 17",
                     "[Classic] [Risky] [51] * (Wheel) [The Express] "
                     "Season 24 league-wheel-champion Champions 18",
                     "[Classic] [Risky] [51] [Wheel] * (The Express) "
                     "Season 25 league-express-gold Masters - 8 19"}));
    EXPECT_EQ(words.Take({"league/seasons"}), QStringList("GET league/seasons/-900004"));
    Tap("ui_menu_classic");
    Look();
    const auto seasons = [this](const char* mark) {
        QStringList marked;
        for (const QQuickItem* card : RowsWith(*Root(), mark, true))
            marked += card->property("season").toString();
        return marked;
    };
    EXPECT_EQ(seasons("isActive"), QStringList("Season 21")) << "golden";
    EXPECT_EQ(seasons("hasReward"), QStringList("Season 20")) << "green";
}

TEST_F(ToldProfile, InATournamentTellsAllButTheGamesOf51) {
    Open({.UserId = "-900004", .Options = {.IsInTournament = true}});
    EXPECT_EQ(Person(), "man-wool-hat gold 27 Gönül A. chip 1,286,450 Member since 14-03-2024 (Remove friend) [Block]");
    EXPECT_EQ(Page(), statistics + "0% 51 0% Win rate Games played 0 Games won 0 " + trophies);
    EXPECT_TRUE(Page("ui_profile_tab_achievements").contains("Regular 65% 13/20 chip 1,100"));
}

TEST_F(ToldProfile, ThePictureOfAFriendIsTheChosenOne) {
    const auto marked = [this] {
        Look();
        QStringList pictures;
        for (const QString& each : ReadRows(*Root(), "address"))
            pictures += each.contains("Chosen") ? "*" : "";
        return pictures;
    };
    Open({.UserId = "-900004"});
    Tap("ui_profile_tab_avatars");
    EXPECT_EQ(marked().indexOf("*"), 0);
    Reports();
    TapIn("id", 4, "Choose");
    WaitFor([this] { return Sees<MessageView>(); });
    Play(600ms);
    TapMainAnswer();
    EXPECT_EQ(marked().indexOf("*"), 4);
    EXPECT_EQ(marked().count("*"), 1);
    TapButton(Symbol("edit"));
    finger.Type("Teyze");
    TapButton(Symbol("done"));
    WaitFor([this] { return Sees<MessageView>(); });
    EXPECT_EQ(Reports(), QStringList({"change_avatar|4|777", "change_name||777"}));
    EXPECT_EQ(Self().PreferencesFor(-900004).AvatarId, 4);
}

TEST_F(ToldProfile, OpensAtWhatThePlayerWants) {
    const struct {
        ProfileVisit visit;
        const char* section;
    } cases[]{{{.Options = {.FramesSectionViewShouldOpen = true}}, "frames"},
              {{.Options = {.UserLeagueHistoryShouldOpen = true}}, "leagues"},
              {{.Options = {.UserLevelShouldOpen = true}}, "level"},
              {{.UserId = "-900002", .Options = {.GiftViewShouldOpen = true, .EnableSendGiftButton = true}}, "gifts"},
              {{.UserId = "-900002", .Options = {.ReportViewShouldOpen = true}}, "report"},
              {{.UserId = "-900002", .Options = {.UserLevelShouldOpen = true}}, "statistics"}};
    for (const auto& [visit, section] : cases) {
        Open(visit);
        EXPECT_EQ(Find<ProfileView>(Root())->Section(), section);
        application.navigation.OnBack();
        Play(500ms);
    }
}

TEST_F(ToldProfile, ANewFrameIsShownInTheProfileThatIsOpen) {
    for (const char* open : {"", "-900002"}) {
        Open({.UserId = open});
        application.standin.games.Tell(
            Self(), ProfileFrameEarnedResponse{{}, {0, {0, 1}}, "social_package", Account::FrameOfPackage});
        WaitFor([this] { return Sees<MessageView>(); });
        Play(600ms);
        Tap("profile_preferences_frame_earned_popup_right_button_text");
        Play(1s);
        ASSERT_EQ(Count<ProfileView>(Root()), 1);
        EXPECT_EQ(Find<ProfileView>(Root())->Section(), "frames");
        EXPECT_EQ(Find<ProfileView>(Root())->State().userId, Self().UserId());
        application.navigation.OnBack();
        Play(500ms);
    }
}

// Each press beside the portrait, and each gift, is one request that says who is meant.
TEST_F(ToldProfile, WhatIsWantedIsAskedOfTheServer) {
    Open({.UserId = "-900002", .Options = {.EnableSendGiftButton = true}});
    Reports();
    HeardRequests requests{application};
    for (const char* button : {"profile_buttons_block", "profile_buttons_unblock", "profile_buttons_remove_friend",
                               "profile_buttons_add_friend"}) {
        Tap(button);
        Play(500ms);
    }
    Tap("ui_profile_tab_gifts");
    Tap("gift_tea");
    Play(500ms);
    EXPECT_FALSE(Sees<ProfileView>());
    EXPECT_EQ(requests.Take(),
              QStringList({R"(BlockFriendRequest {"UserId":-900002,"IsBlocked":true})",
                           R"(BlockFriendRequest {"UserId":-900002,"IsBlocked":false})",
                           R"(RemoveFriendRequest {"UserId":"-900002"})", R"(AddFriendRequest {"UserId":-900002})",
                           R"(SendGiftRequest {"SendList":["-900002"],"GiftId":2})"}));
    EXPECT_EQ(Reports(), QStringList("add_friend||777"));
}

TEST_F(ToldProfile, AReportSaysWhoAndWhat) {
    words.said["profileReport.php"] = R"({"status": 1})";
    words.said["dsa/complaint"] = R"({"success": true})";
    const struct {
        bool isIllegal;
        const char* call;
        QStringList reasons;
        QString request;
    } cases[]{{true,
               "dsa/complaint",
               {"Threats and harassment", "Sharing private information"},
               "POST dsa/complaint category_ids=2,5 data=letter 7 email=ali@example.com report_type=chat "
               "user_complaint=He cheats"},
              {false,
               "profileReport.php",
               {"Cheating"},
               "POST profileReport.php categoryId=3 chatStr=Ali: Selam messageTxt=He cheats myUserId="
                   + application.client.user.UserId + " userId=-900002"}};
    application.client.user.Email = "ali@example.com"; // need not be written again
    for (const auto& [isIllegal, call, reasons, request] : cases) {
        Open({.UserId = "-900002",
              .Options = {.ReportViewShouldOpen = true, .FullReportingEnabled = true, .DSAReportingEnabled = isIllegal},
              .ChatLogs = "Ali: Selam",
              .Message = ReportMessage{.ReportMessageId = "letter 7"}});
        Write("ui_profile_report_message_hint", "He cheats");
        Tap("please_select");
        for (const QString& reason : reasons)
            TapButton(reason);
        if (isIllegal)
            Tap({950, 1000}); // beside the list
        Tap({1644, 940});     // by its place, because the tab has the same text
        WaitFor([this] { return Sees<MessageView>(); });
        EXPECT_EQ(words.Take({call}), QStringList(request));
        Play(600ms);
        TapMainAnswer();
        Play(300ms);
        application.navigation.OnBack();
        Play(500ms);
    }
}

TEST_F(ToldProfile, ATableGoesOnBehindIt) {
    const QString& self = application.client.user.UserId;
    GameServer& server = application.standin.games;
    Open({.UserId = "-900002",
          .Options = {.GiftViewShouldOpen = true, .EnableSendGiftButton = true, .UserTableBet = 49'800}});
    EXPECT_TRUE(Page("ui_gifts_food").endsWith("(simit Simit chip 220)")) << "with the stake he has 200 left";
    server.TellAll(ThrowTileResponse{{}, 30, "-23", "-21", 45, 13, 0});
    Play(100ms);
    EXPECT_FALSE(application.infoBar.IsShown());
    server.TellAll(ThrowTileResponse{{}, 30, "-21", self, 45, 13, 0});
    Play(100ms);
    EXPECT_TRUE(application.infoBar.IsShown()) << "it is the player's turn";
    server.TellAll(GameResultResponse{{}, 20, {{.UserId = self}, {.UserId = "-1", .IsWinner = true}}});
    Play(500ms);
    EXPECT_FALSE(Sees<ProfileView>());
}

// Friends of a social network keep their name and picture, and are no matter of this game.
TEST_F(ToldProfile, AFriendOfTheNetworkKeepsNameAndPicture) {
    FriendListResponse list;
    list.FriendList = {{.UserId = "4712", .Name = "Ayla", .Ftype = true}};
    application.standin.games.TellAll(list);
    Play(100ms);
    Open({.UserId = "4712"});
    EXPECT_TRUE(Person().endsWith("(Remove friend) [Block]")) << Person().toStdString();
    EXPECT_EQ(Find<ProfileView>(Root())->Sections(), QStringList({"statistics", "achievements", "leagues", "report"}));
}
