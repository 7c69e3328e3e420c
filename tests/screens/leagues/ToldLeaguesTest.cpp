#include "app/Journey.h"
#include "game/events/HuaweiTournamentService.h"
#include "game/events/LeaguesManager.h"
#include "screens/leagues/LeagueChampsPopup.h"
#include "screens/leagues/LeagueRewardsPopup.h"
#include "screens/leagues/LeagueView.h"
#include "screens/leagues/PartnerTournamentView.h"
#include "screens/profile/ProfileView.h"
#include "screens/risky/RiskyLobbyView.h"
#include "support/ServiceWords.h"
#include "window/Browser.h"

namespace {

// The service tells of leagues in which much has happened. What the player then reads is held against that as a whole.
class ToldLeagues : public Journey {
protected:
    ToldLeagues() : Journey({.Seed = 3, .Words = {{{"player", "level"}, "8"}}}) {
        application.texts.Switch("en");
        words.said["league/summary"] = R"({"rules": {"min_req_level": 1}, "current_events": [
            {"event_name": "champ_101", "event_id": 31, "countdown": 93810, "am_i_participated": true, "segment_id": 6},
            {"event_name": "risky_101", "event_id": 34, "countdown": 7410, "segment_id": 7}],
            "upcoming_events": [
            {"event_name": "spin_wheel", "event_id": 32, "countdown_for_starting": 11010, "event_duration": 3600}]})";
        words.said["league/detail"] = Details();
        ListenToService();
    }

    void ListenToService() { // as a login does
        application.client.leagues.SendFetchLeaguesDataRequest();
        Play(2s); // the menu follows once a second
    }

    QByteArray OwnId() const { return application.client.user.UserId.toUtf8(); }
    QByteArray Details() const {
        return R"({"season_number": 12, "league_rewards_points_percent": 15,
            "all_league_rules": [
            {"league_number": 0, "groups": [
                {"league_group_id": 0, "capacity": 50, "grades": [{"id": 1}], "prize": {"league_prize_chips": 11,
                    "extra_prize_chips": 12, "prize_by_rank": [{"range": "1", "prize": 90}, {"range": "2", "prize": 80}]}}]},
            {"league_number": 1, "groups": [
                {"league_group_id": 1, "capacity": 50, "grades": [{"id": 14}, {"id": 15}], "prize": {
                    "league_prize_chips": 9, "extra_prize_chips": 10, "prize_by_rank": [{"range": "1-5", "prize": 70}]}},
                {"league_group_id": 2, "capacity": 50, "grades": [{"id": 16}, {"id": 17}, {"id": 18}], "prize": {
                    "league_prize_chips": 7, "extra_prize_chips": 8,
                    "prize_by_rank": [{"range": "1", "prize": 60}, {"range": "2-3", "prize": 40}]}}]},
            {"league_number": 2, "groups": [
                {"league_group_id": 1, "capacity": 50, "grades": [{"id": 21}], "prize": {"league_prize_chips": 5,
                    "extra_prize_chips": 6, "prize_by_rank": [{"range": "1-4", "prize": 50}]}},
                {"league_group_id": 2, "capacity": 50, "grades": [{"id": 22}, {"id": 23}], "prize": {
                    "league_prize_chips": 3, "extra_prize_chips": 4, "prize_by_rank": [{"range": "1-3", "prize": 30}]}}]}],
            "current_league_details": {"league_number": 1, "league_group_id": 2, "league_group_grade_id": 18,
                "segment_id": 6, "list": [
                {"uid": -900002, "name": "Kemal", "score": 9400, "current_bonus_chip": 5100, "rank": 1, "chest": "legendary"},
                {"uid": -900003, "name": "Elif", "score": 8300, "current_bonus_chip": 4200, "rank": 2, "chest": "epic"},
                {"uid": -900004, "name": "Hasan", "score": 7200, "current_bonus_chip": 3300, "rank": 3, "chest": "elite"},
                {"uid": )"
               + OwnId()
               + R"(, "name": "Mert", "score": 6100, "current_bonus_chip": 2400, "rank": 4, "chest": "victory"},
                {"uid": -900006, "name": "Nisa", "score": 5000, "current_bonus_chip": 1500, "rank": 5, "chest": "common"},
                {"uid": -900007, "name": "Umut", "score": 400, "current_bonus_chip": 0, "rank": 6, "chest": ""}],
                "me": {"current_rank": {"uid": )"
               + OwnId()
               + R"(, "name": "Mert", "score": 6100, "current_bonus_chip": 2400, "rank": 4, "chest": "victory"},
                    "next_rank": {"league_number": 1, "league_group_id": 1, "league_group_grade_id": 15}}},
            "current_league_champions": [{"uid": -900005, "name": "Defne", "score": 99, "rank": 1},
                                         {"uid": -900008, "name": "Burak", "score": 88, "rank": 2}]})";
    }
    QStringList Cards() { // in the menu
        QStringList cards;
        for (const QString& card : ReadRows(*Root(), "isOpen").filter("league-"))
            cards += Steady(card);
        return cards;
    }
    template <class View> QString ReadPanel() {
        return Sees<View>() ? Steady(Read(*Find<View>(Root()), Buttons::Read)) : "";
    }
    void OpenLeague() {
        Tap("ui_menu_league_champions");
        WaitFor([this] { return Sees<LeagueView>(); });
        Play(1500ms);
    }
    void ExpectRival(const char* name, const QString& userId) {
        TapButton(name);
        WaitFor([this] { return Sees<ProfileView>() && Find<ProfileView>(Root())->State().isThere; });
        EXPECT_FALSE(Find<ProfileView>(Root())->State().mayBefriend) << "rivals are not asked from here";
        ExpectProfileOf(userId);
    }
    QStringList Reports(const QStringList& counters) {
        return TakeReports(counters, {"kingdom", "phylum", "class", "attribute"});
    }

    ServiceWords words{application.standin.web};
};

} // namespace

TEST_F(ToldLeagues, StandInTheMenuWithTheirTimes) {
    EXPECT_EQ(Cards(), QStringList({"league-classic-gold 101 Championship Ends in 26:03 Open",
                                    "league-wheel-gold Wheel League Starts in 03:03",
                                    "league-risky-gold Risky League Ends in 02:03 Open"}));
}

TEST_F(ToldLeagues, AreToldAsSeenWithTheMenu) {
    const auto told = [this] {
        ListenToService();
        TapButton(Symbol("shop"));
        Play(1500ms);
        Reports({"league", "train", "fortune_teller"});
        application.navigation.OnBack();
        Play(500ms);
        return Reports({"league", "train", "fortune_teller"});
    };
    OpenLeague(); // where his place in it becomes known
    application.navigation.OnBack();
    Play(500ms);
    const QByteArray others = R"({"event_name": "risky_101", "event_id": 34, "countdown": 7410, "segment_id": 7},
        {"event_name": "express", "event_id": 33, "countdown": 3810, "segment_id": 8}]})";
    words.said["league/summary"] = R"({"rules": {"min_req_level": 1}, "current_events": [
        {"event_name": "champ_101", "event_id": 31, "countdown": 93810, "am_i_participated": true, "segment_id": 6},)"
                                   + others;
    EXPECT_EQ(told(), QStringList({"seen|risky_101|lobby|34:0", "eligible|event_opened||33",
                                   "seen|pellora_championship|lobby|31:6"}));
    EXPECT_EQ(Cards().value(1), "league-express-gold Express League Ends in 01:03 All aboard");

    words.said["league/summary"] = R"({"rules": {"min_req_level": 1}, "current_events": [)" + others;
    words.said["fortune_teller/get_summary"] = R"({"rules": {"min_req_level": 1}, "current_events": [
        {"event_name": "FORTUNE_TELLER", "event_id": 35, "countdown": 5610, "segment_id": 9}]})";
    EXPECT_EQ(told(), QStringList({"seen|risky_101|lobby|34:0", "eligible|event_opened||35:9"}))
        << "that an event has opened is told once";
}

TEST_F(ToldLeagues, AreReadAsTheServiceTellsThem) {
    Reports({"league"});
    OpenLeague();
    EXPECT_EQ(words.Take({"league/detail"}), QStringList("GET league/detail/31"));
    EXPECT_EQ(Reports({"league"}), QStringList({"click|pellora_championship|lobby|31:0",
                                                "click_result|pellora_championship|eligible:success|31:6",
                                                "open|pellora_championship|lobby|31:6"}));
    const QString head = "evening-town 101 Championship league-classic-gold Masters - 3 Season 12 Ends in 26:03 ";
    const QString standing = "Hold this rank until the season ends and 2,400 chips are yours. 67% 1 3 6 4 "
                             "league-classic-diamond Legends - 2 ";
    EXPECT_EQ(ReadPanel<LeagueView>(),
              head + "* (Rankings) [Leagues] [Rules] " + standing
                  + "[league-rank-1 grandfather-flat-cap gold Kemal 9,400 [chest-legendary-closed]] "
                    "Rank 1: 60% extra "
                    "[league-rank-2 woman-long-brown-hair gold Elif 8,300 [chest-epic-closed]] "
                    "[league-rank-3 man-wool-hat gold Hasan 7,200 [chest-elite-closed]] "
                    "Ranks 2 and 3: 40% extra "
                    "[4 woman-big-curls bronze Mert 6,100 [chest-victory-closed]] "
                    "[5 student-square-glasses bronze Nisa 5,000 [chest-common-closed]] "
                    "[6 woman-red-ponytail bronze Umut 400]");
    const QVariant time = Find<LeagueView>(Root())->property("time");
    Play(1s);
    EXPECT_NE(Find<LeagueView>(Root())->property("time"), time) << "the season comes to its end";
    EXPECT_FALSE(Find<LeagueView>(Root())->property("isOver").toBool()) << "else the time is grey";
    Tap("ui_league_tab_leagues");
    Look();
    EXPECT_EQ(
        ReadPanel<LeagueView>(),
        head
            + "[Rankings] * (Leagues) [Rules] "
              "[league-laurel-gold woman-violet-scarf gold Season champion Defne] [Champions] "
              "league-classic-champion Champions Rank 1 90% Rank 2 80% League reward 11% Extra chips 12% "
              "league-classic-diamond Legends League 1 · 1-2 Rank 1-5 70% League reward 9% Extra chips 10% "
              "league-classic-gold Masters League 1 · 1-3 Rank 1 60% Rank 2-3 40% League reward 7% Extra chips 8%");
    TapButton(Symbol("expand")); // of the group in the middle
    Play(600ms);
    Look();
    EXPECT_TRUE(ReadRows(*Root(), "hasOthers").contains("league-classic-diamond League 2 1 50% 5% 6%"));
}

TEST_F(ToldLeagues, EachSaysWhatCountsThere) {
    const struct {
        QByteArray event;
        QString title;
        QString emblems;
        QString rule;
    } cases[]{{"champ_101", "101 Championship", "league-classic", "at classic tables"},
              {"risky_101", "Risky League", "league-risky", "at Risky tables"},
              {"risky_51", "51 League", "league-vorid", "at 51 tables"},
              {"spin_wheel", "Wheel League", "league-wheel", "on the wheel"}};
    for (const auto& [event, title, emblems, rule] : cases) {
        words.said["league/summary"] = R"({"rules": {"min_req_level": 1}, "current_events": [{"event_id": 31,
            "countdown": 93810, "am_i_participated": true, "event_name": ")"
                                       + event + "\"}]}";
        ListenToService();
        TapButton(title);
        WaitFor([this] { return Sees<LeagueView>(); });
        Play(1s);
        Tap("ui_league_tab_rules");
        Look();
        const QString page = ReadPanel<LeagueView>();
        EXPECT_TRUE(page.startsWith("evening-town " + title + ' ' + emblems + "-gold Masters - 3 Season 12 "));
        EXPECT_TRUE(page.contains(" 15% of the chips you win " + rule + " become league points. How leagues work "));
        EXPECT_TRUE(page.contains(' ' + emblems + "-bronze " + emblems + "-silver ")) << page.toStdString();
        application.navigation.OnBack();
        Play(500ms);
    }
}

TEST_F(ToldLeagues, LeadToTheirPlayers) {
    words.said["league/champions"] = R"({"list": [
        {"uid": -900006, "name": "Nisa", "score": 5200, "current_bonus_chip": 550, "rank": 5, "chest": "elite"},
        {"uid": -900008, "name": "Burak", "score": 8200, "current_bonus_chip": 880, "rank": 2, "chest": "epic"},
        {"uid": -900005, "name": "Defne", "score": 9200, "current_bonus_chip": 990, "rank": 1, "chest": "legendary"},
        {"uid": -900007, "name": "Umut", "score": 6200, "current_bonus_chip": 660, "rank": 4, "chest": "common"},
        {"uid": )" + OwnId() + R"(, "name": "Mert", "score": 4200, "current_bonus_chip": 440, "rank": 6},
        {"uid": -900002, "name": "Kemal", "score": 7200, "current_bonus_chip": 770, "rank": 3, "chest": "epic"}]})";
    OpenLeague();
    const QQuickItem* hasan = ButtonWith(*Root(), "Hasan");
    ASSERT_TRUE(hasan);
    finger.Press(hasan->mapToScene({hasan->width() - 72, hasan->height() / 2})); // his chest
    finger.Release();
    Play(1s);
    EXPECT_EQ(Read(*hasan), "league-rank-3 man-wool-hat gold Hasan 7,200 100% 3,300 chips in this chest");
    ExpectRival("Hasan", "-900004");
    Tap("ui_league_tab_leagues");
    ExpectRival("Defne", "-900005");
    Tap("ui_league_champions_list");
    WaitFor([this] { return Sees<LeagueChampsView>(); });
    Look();
    EXPECT_EQ(words.Take({"league/champions"}), QStringList("GET league/champions/31"));
    EXPECT_EQ(ReadPanel<LeagueChampsView>(),
              "Champions league-podium [woman-violet-scarf gold Defne 9,200] "
              "[man-moustache-glasses gold Burak 8,200] [grandfather-flat-cap gold Kemal 7,200] "
              "[4 woman-red-ponytail gold Umut 6,200 [chest-common-closed]] "
              "[5 student-square-glasses gold Nisa 5,200 [chest-elite-closed]] [6 woman-big-curls gold Mert 4,200]");
    EXPECT_EQ(Find<LeagueChampsView>(Root())->property("ownPlace"), 2) << "to which the list scrolls";
    ExpectRival("Burak", "-900008");
    ExpectRival("Umut", "-900007");
}

TEST_F(ToldLeagues, ASeasonsRewardIsReadAsTheServiceTellsIt) {
    OpenLeague();
    application.navigation.OnBack();
    Play(500ms);
    words.said["league/summary"] = R"({"rules": {"min_req_level": 1}, "upcoming_events": [
            {"event_name": "champ_101", "event_id": 40, "countdown_for_starting": 11010, "event_duration": 3600}],
        "claimable_completed_events": [{"event_name": "risky_101", "event_id": 28},
                                       {"event_name": "champ_101", "event_id": 31}]})";
    words.said["league/info"] = R"({"event_id": 31, "segment_id": 6, "league_number": 1, "league_group_id": 2,
        "league_group_grade_id": 17, "rank": 3, "score": 9870, "bonus_chips": 4321, "chest": "epic", "capacity": 51,
        "prize": {"league_prize_chips": 6, "extra_prize_chips": 9, "prize_by_rank":
            [{"range": "1", "prize": 20}, {"range": "2-3", "prize": 13}, {"range": "4-10", "prize": 5}]}})";
    words.said["league/claim_bonus"] = R"({"success": true, "bonus_chips": 4321})";
    words.said["huawei_popup"] = "{}";
    ListenToService();
    EXPECT_EQ(Cards(), QStringList({"league-classic-gold 101 Championship Season over Collect",
                                    "league-wheel-gold Wheel League Coming soon",
                                    "league-risky-gold Risky League Season over Collect"}));
    Reports({"league"});
    Tap("ui_menu_league_champions");
    WaitFor([this] { return Sees<LeagueRewardsView>(); });
    Play(500ms);
    Look(); // the list has rows as soon as it is drawn
    EXPECT_EQ(TakeReports({"league"}, {"kingdom", "phylum", "class"}), QStringList("click|pellora_championship|lobby"));
    EXPECT_EQ(words.Take({"league/info"}), QStringList({"GET league/info/28", "GET league/info/31"}));
    const QString paper = "league-classic-gold Masters - 2 woman-big-curls gold Misafir1001 Score: 9,870 Your rank 3 "
                          "Rank 1 20% Rank 2-3 13% Rank 4-10 5% League reward 6% Extra chips 9%";
    EXPECT_EQ(ReadPanel<LeagueRewardsView>(),
              "Your season reward chest-epic-part-body chest-epic-part-lid [Open chest] " + paper);
    QStringList own;
    for (const QQuickItem* prize : RowsWith(*Root(), "isOwn", true))
        own += Read(*prize);
    EXPECT_EQ(own, QStringList("Rank 2-3 13%")) << "he has come third";
    Tap("ui_league_open_chest");
    Play(2s);
    EXPECT_TRUE(ReadPanel<LeagueRewardsView>().endsWith(" chest-epic-open chip 4,321 [Collect] " + paper));
    Tap("ui_league_claim");
    Play(500ms);
    EXPECT_EQ(words.Take({"league/claim_bonus"}), QStringList("POST league/claim_bonus event_id=31"));
    EXPECT_EQ(words.Take({"huawei_popup"}), QStringList("GET huawei_popup event_id=31 ref=claim"));
    EXPECT_EQ(Reports({"league"}), QStringList({"reward_collect_click|pellora_championship|lobby|31:6",
                                                "reward_collect_claim|pellora_championship|4321:3:13:6:9|31:6"}));
    EXPECT_FALSE(Sees<LeagueRewardsView>());
}

// Whoever is in no league yet reads what leads there, and goes there with one press.
TEST_F(ToldLeagues, TellTheWayIntoThem) {
    const struct {
        QByteArray event;
        QString title;
        QString message;
        QString lobby;
    } cases[]{{"risky_101", "Risky League",
               "Finish one game at a Risky table, and you're in the Risky League. [Play Risky]", "Risky"},
              {"risky_51", "51 League", "Finish one game at a 51 table, and you're in the 51 League. [Play 51]", "51"}};
    words.said["league/detail"] = R"({"all_league_rules": [], "current_league_champions": []})";
    for (const auto& [event, title, message, lobby] : cases) {
        words.said["league/summary"] = R"({"rules": {"min_req_level": 1}, "current_events": [{"event_id": 34,
            "countdown": 93810, "event_name": ")"
                                       + event + "\"}]}";
        ListenToService();
        Reports({"league"});
        TapButton(title);
        WaitFor([this] { return Sees<MessageView>(); });
        Play(500ms);
        EXPECT_EQ(ReadPanel<MessageView>(), message);
        TapMainAnswer();
        Frame();
        EXPECT_EQ(Reports({"league"}), QStringList({"click|" + event + "|lobby|34:0",
                                                    "click_result|" + event + "|not_eligible:spin_wheel|34:0"}));
        WaitFor([this] { return Sees<RiskyLobbyView>() && !application.transition.IsActive(); });
        EXPECT_EQ(Find<RiskyLobbyView>(Root())->property("title").toString(), lobby);
        Play(500ms);
        application.navigation.OnBack();
        WaitFor([this] { return !Sees<RiskyLobbyView>() && !application.transition.IsActive(); });
        Play(500ms);
    }
    words.said["league/detail"] = "{}"; // the season has just ended
    Reports({"league"});
    Tap("ui_menu_league_51");
    WaitFor([this] { return Sees<MessageView>(); });
    EXPECT_EQ(Reports({"league"}).value(1), "click_result|risky_51|not_eligible:error|34:0");
}

// All texts of the popup come from the service.
TEST_F(ToldLeagues, APartnersTournamentIsReadAsTheServiceTellsIt) {
    words.said["huawei_popup"] = R"({"title": "Cup", "main_text": "For the first hundred.",
        "redirect_url": "https://example.com/cup", "redirect_section_visibility": true,
        "redirect_url_title": "All about it", "redirect_url_text": "Rules", "action_button_visibility": true,
        "action_button_text": "Join", "popup_type": 1})";
    application.client.partnerTournament.FetchModel({}); // as a login does
    Play(100ms);
    EXPECT_EQ(words.Take({"huawei_popup"}), QStringList("GET huawei_popup ref=login"));
    OfferCampaigns(CampaignShowLocation::HuaweiTournamentPopupAfterLeagueRewardCollected);
    WaitFor([this] { return Sees<PartnerTournamentView>(); });
    Play(500ms);
    EXPECT_EQ(ReadPanel<PartnerTournamentView>(), "C u p C u p For the first hundred. All about it [Rules] [Join]")
        << "the letters of its title follow an arc, twice";
    const Browser browser;
    TapButton("Rules");
    EXPECT_EQ(browser.pages, QStringList("https://example.com/cup"));
    EXPECT_EQ(Reports({"huawei_event"}), QStringList({"view|Announcement||", "click|Announcement||"}));
}
