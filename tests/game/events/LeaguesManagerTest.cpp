/*
 * Runs the leagues code against a local HTTP server that answers from a table of paths, with a
 * clock the tests move by hand. A test puts JSON under a path, starts a request, lets frames pass
 * until it ends, then looks at the manager's state, the paths asked, the notices of events or the
 * analytics lines. An answer stays until it is replaced, so a later fetch reads it again. The two
 * tests at the end need no server and check the models alone.
 */
#include "game/events/LeaguesManager.h"

#include "game/events/HuaweiTournamentService.h"
#include "game/player/analytics/Analytics.h"
#include "sdk/analytics/AnalyticsService.h"
#include "sdk/core/storage/Preferences.h"
#include "support/Frames.h"
#include "support/HeardReports.h"
#include "support/RawServer.h"

#include <gtest/gtest.h>

namespace {

class LeaguesManagerTest : public testing::Test {
protected:
    LeaguesManagerTest() {
        settings.WebUrls[Environment::Production] = server.Url("");
        // The same id as uid -7 in the league answers, which marks the player's own row.
        user.UserId = "-7";
        user.Level = 10;
        // Besides the event's id, a notice records which risky_101 event is current at that
        // moment. This shows whether the manager had already moved on when it told its listeners.
        const auto tell = [this](const char* what) {
            return [this, what](int32_t id, ELeagueEvent) {
                told +=
                    QString("%1 %2 while %3").arg(what).arg(id).arg(leagues.GetCurrentEventId(ELeagueEvent::RUDOV101));
            };
        };
        leagues.OnEventStarted.Subscribe(leagues.lifetime, tell("began"));
        leagues.OnEventFinished.Subscribe(leagues.lifetime, tell("ended"));
    }

    // Waits in frames, not in real threads: nothing ends a task unless frames are run. There is no
    // limit on their number, so the server needs an answer for what is asked.
    template <class T> auto Await(const Task<T>& task) {
        while (!task.HasEnded())
            Frame();
        return ResultOf(task);
    }
    bool Summarise(const QByteArray& json) {
        answers["league/summary"] = json;
        return Await(leagues.SendFetchLeaguesDataRequest());
    }
    // Cuts the bare path out of the request line: "/league/info/9?x=1" becomes "league/info/9".
    // The first key in map order that begins the path wins, so "league/info" serves every id while
    // "league/detail/1" can be set apart from "league/detail/2". Empty JSON stands for a broken
    // service and gives 500, and a path without an entry gives 404.
    QByteArray AnswerTo(const QByteArray& request) {
        asked += QString(request.split(' ').at(1).mid(1).split('?').front());
        for (const auto& [path, json] : answers) {
            if (asked.back().startsWith(path))
                return json.isEmpty() ? HttpAnswer(500) : HttpAnswer(200, json);
        }
        return HttpAnswer(404);
    }

    FrameClock clock;
    // Both this and asked are used by the server's handler, so they are declared before the server
    // and outlive it.
    std::map<QString, QByteArray> answers;
    QStringList asked;
    RawServer server{[this](const QByteArray& request) { return AnswerTo(request); }};
    ServerSettings settings;
    WebClient client;
    WebService web{client, settings};
    CurrentUser user;
    Preferences preferences;
    DeviceInfo device{preferences, "okey", "1.0.0"};
    HeardReports telemetry{{"kingdom", "phylum", "class", "family", "value", "attribute"}};
    AnalyticsService engine{{}, telemetry, preferences, device};
    Analytics analytics{engine, telemetry, user, device};
    LoginEvents login;
    LeaguesManager leagues{login, web, user};
    QStringList told;
};

// Rank 5 lies in "4-10", the third range, which is index 2 with a prize of 5. The analytics lines
// later show the same league, group, capacity, rank and segment.
const QByteArray reward = R"({"event_id": 9, "segment_id": 3, "league_number": 1, "league_group_id": 4,
    "league_group_grade_id": 2, "rank": 5, "score": 900, "bonus_chips": 1200, "chest": "EPIC", "capacity": 51,
    "prize": {"league_prize_chips": 2, "extra_prize_chips": 3, "prize_by_rank":
        [{"range": "1", "prize": 20}, {"range": "2-3", "prize": 10}, {"range": "4-10", "prize": 5}]}})";

} // namespace

TEST_F(LeaguesManagerTest, KnowsWhichEventsRunAndWhoMaySeeThem) {
    // Id 1 comes twice and id 5 is a second running event of the same kind. Event 2 is spelt with
    // a capital E and has no countdown, and it is not taken up.
    EXPECT_TRUE(Summarise(R"({"rules": {"min_req_level": 4}, "current_events": [
        {"event_name": "risky_101", "event_id": 1, "countdown": 60, "am_i_participated": true, "segment_id": 8},
        {"event_name": "risky_101", "event_id": 1, "countdown": 9999}, {"event_name": "Express", "event_id": 2},
        {"event_name": "risky_101", "event_id": 5, "countdown": 90}],
        "upcoming_events": [{"event_name": "express", "event_id": 3, "countdown_for_starting": 90, "event_duration": 60},
                            {"event_name": "risky_101", "event_id": 4, "countdown_for_starting": 5}]})"));
    EXPECT_TRUE(leagues.AmIParticipatedToEvent(1) && leagues.HasLeagueActive(3) && !leagues.HasLeagueActive(2));
    EXPECT_TRUE(leagues.HasLeagueEventStarted(1) && !leagues.HasLeagueEventStarted(3)
                && !leagues.HasLeagueEventStarted(77));
    // Finished means no more than not running: the unknown 77 counts, and so does 3, which has yet
    // to begin.
    EXPECT_TRUE(leagues.HasLeagueEventFinished(77) && leagues.HasLeagueEventFinished(3));
    EXPECT_EQ(leagues.GetCurrentEventId(ELeagueEvent::RUDOV101), 1) << "tables take the first";
    EXPECT_EQ(leagues.GetSectionDetail(ELeagueEvent::RUDOV101).EventId, 5) << "the menu the last";
    // The 4 is min_req_level from the answer. Express asks for 7, which the answer does not
    // contain, so its threshold does not follow that rule. Both sides of the border are tried: 4
    // passes and 3 fails, 7 passes and 6 fails.
    for (const auto& [kind, level] : {std::pair(ELeagueEvent::RUDOV101, 4), {ELeagueEvent::EXPRESS101, 7}}) {
        EXPECT_TRUE(leagues.GetSectionDetail(kind).IsEventVisibilityRequirementPassed(level));
        EXPECT_FALSE(leagues.GetSectionDetail(kind).IsEventVisibilityRequirementPassed(level - 1));
    }
    // No risky_51 event was listed, and without one no level is enough, not even 999.
    EXPECT_FALSE(leagues.GetSectionDetail(ELeagueEvent::VORID51).IsEventVisibilityRequirementPassed(999));

    // An empty text makes the server answer 500.
    answers["league/summary"] = "";
    EXPECT_FALSE(Await(leagues.SendFetchLeaguesDataRequest()));
    EXPECT_TRUE(leagues.HasLeagueActive(1)) << "a bad line takes nothing away";
    TakeLog();
    login.loggedOut.Raise();
    EXPECT_FALSE(leagues.HasLeagueActive(1));
}

TEST_F(LeaguesManagerTest, AllThatIsDueMovesBeforeAnybodyIsTold) {
    // On one time line: 1, 2 and 3 end at 60 s, 5 runs from 70 to 80 s, and 4 runs from 90 to 690
    // s.
    Summarise(R"({"rules": {"min_req_level": 1}, "current_events": [
        {"event_name": "risky_101", "event_id": 1, "countdown": 60, "am_i_participated": true, "segment_id": 8},
        {"event_name": "champ_101", "event_id": 2, "countdown": 60, "am_i_participated": true, "segment_id": 8},
        {"event_name": "risky_51", "event_id": 3, "countdown": 60}],
        "upcoming_events": [
            {"event_name": "risky_101", "event_id": 4, "countdown_for_starting": 90, "event_duration": 600},
            {"event_name": "express", "event_id": 5, "countdown_for_starting": 70, "event_duration": 10}]})");
    // One second before the first end, so nothing may be told yet.
    Frame(59s);
    EXPECT_EQ(told, QStringList());
    // The clock jumps to about 104 s, past every change but the end of 4. Event 5 began and ended
    // within the jump, so its end is told and its beginning is not. Each notice already sees 4 as
    // current, even those of events that ended before 4 began.
    Frame(45s); // a pause
    EXPECT_EQ(std::exchange(told, {}), QStringList({"began 4 while 4", "ended 1 while 4", "ended 2 while 4",
                                                    "ended 3 while 4", "ended 5 while 4"}));
    EXPECT_EQ(leagues.GetClaimableEventId(ELeagueEvent::RUDOV101), 1);
    EXPECT_EQ(leagues.GetClaimableEventId(ELeagueEvent::CHAMPIONSHIPS_101), 2);
    EXPECT_EQ(leagues.GetClaimableEventId(ELeagueEvent::VORID51), std::nullopt) << "the player had no part in it";
    // Having played event 1 does not count for 4, though both are of the same kind.
    EXPECT_FALSE(leagues.AmIParticipatedToEvent(4));
    EXPECT_FALSE(leagues.GetSectionDetail(ELeagueEvent::RUDOV101).HasUnclaimedReward) << "the next season runs";
    // Now about 704 s, past the end of 4 at 690 s. No risky_101 event follows, so the current id
    // reads -1.
    Frame(600s);
    EXPECT_EQ(told, QStringList("ended 4 while -1"));
    login.loggedOut.Raise();
    EXPECT_FALSE(leagues.GetAClaimableCompletedEventModel()) << "rewards are not for the next player";
}

// The bottom place goes to 51 if its reward waits and its next season is announced, even while
// Risky runs. Otherwise a running Risky comes first, then a running 51, then whichever begins
// sooner. With nothing listed the place falls to Risky.
TEST_F(LeaguesManagerTest, TwoKindsShareAPlaceOfTheMenu) {
    struct Case {
        const char* events;
        ELeagueEvent bottom;
        const char* why;
    };
    const QByteArray risky = R"({"event_name": "risky_101", "event_id": 1, "countdown": 60})";
    const QByteArray vorid = R"({"event_name": "risky_51", "event_id": 2, "countdown": 60})";
    const QByteArray riskyLater = R"({"event_name": "risky_101", "event_id": 1, "countdown_for_starting": 90})";
    const QByteArray voridSoon = R"({"event_name": "risky_51", "event_id": 2, "countdown_for_starting": 60})";
    const QByteArray voridReward = R"({"event_name": "risky_51", "event_id": 9})";
    // Each call sends a whole new summary, so nothing of the case before carries over into the
    // next.
    const auto bottom = [this](const QByteArray& current, const QByteArray& upcoming, const QByteArray& claimable) {
        Summarise(R"({"rules": {"min_req_level": 1}, "current_events": [)" + current + R"(], "upcoming_events": [)"
                  + upcoming + R"(], "claimable_completed_events": [)" + claimable + "]}");
        return leagues.GetMainViewLeagueSectionModel().Bottom.LeagueEvent;
    };
    // A claimable event needs its reward data too, which are fetched from here.
    answers["league/info"] = reward;
    EXPECT_EQ(bottom("", "", ""), ELeagueEvent::RUDOV101);
    EXPECT_EQ(bottom(vorid, "", ""), ELeagueEvent::VORID51) << "Risky is not there";
    EXPECT_EQ(bottom(vorid, riskyLater, ""), ELeagueEvent::VORID51) << "51 runs";
    EXPECT_EQ(bottom(vorid + ',' + risky, "", ""), ELeagueEvent::RUDOV101);
    // 51 begins in 60 s and Risky in 90 s.
    EXPECT_EQ(bottom("", riskyLater + ',' + voridSoon, ""), ELeagueEvent::VORID51) << "51 begins first";
    const QByteArray voridLater = R"({"event_name": "risky_51", "event_id": 3, "countdown_for_starting": 120})";
    // Starts are 120, 90 and 60 s in the order listed. The 51 event at 120 s stands first, yet the
    // one at 60 s must be found, or Risky would win with its 90 s.
    EXPECT_EQ(bottom("", voridLater + ',' + riskyLater + ',' + voridSoon, ""), ELeagueEvent::VORID51);
    EXPECT_EQ(leagues.GetSectionDetail(ELeagueEvent::VORID51).EventId, 2) << "the next one, wherever it stands";
    EXPECT_EQ(bottom(risky, voridSoon, voridReward), ELeagueEvent::VORID51) << "the reward of 51 waits";
    EXPECT_EQ(bottom(risky, "", voridReward), ELeagueEvent::RUDOV101) << "no next season, no card";
    EXPECT_EQ(leagues.GetAClaimableCompletedEventModel()->Id, 9) << "but the reward waits on";
}

TEST_F(LeaguesManagerTest, ARewardIsPaidOnceAndOnlyIfTheServiceSaysSo) {
    // One summary answer for several steps: as long as it is served, the service still holds the
    // reward of event 9 as uncollected.
    const QByteArray waiting = R"({"claimable_completed_events": [{"event_name": "champ_101", "event_id": 9}]})";
    answers["league/info"] = reward;
    Summarise(waiting);
    EXPECT_EQ(asked, QStringList({"league/summary", "league/info/9"})) << "its data come with the login";
    EXPECT_EQ(leagues.GetLeagueRewardPopupModel(9)->PriceRewardsRangeIndex(), 2);
    EXPECT_EQ(leagues.GetLeagueRewardPopupModel(9)->Chest, ELeagueChest::Epic);
    // The summary answer is set along with the claim's own, because after a lost claim the summary
    // decides what happened. An unpaid claim is turned into -1, so it cannot be mistaken for a sum
    // of chips.
    const auto claim = [this](const QByteArray& answer, const QByteArray& summary) {
        answers["league/claim_bonus"] = answer;
        answers["league/summary"] = summary;
        const LeagueClaim result = Await(leagues.SendLeagueClaimBonusRequest(9, ELeagueEvent::CHAMPIONSHIPS_101));
        TakeLog();
        return result.IsPaid ? result.Chips : -1;
    };
    // A clear refusal holds, even though the answer names 1200 chips.
    EXPECT_EQ(claim(R"({"success": false, "bonus_chips": 1200})", waiting), -1);
    // Both requests get a 500, so there is no proof of payment and the claim stays unpaid.
    EXPECT_EQ(claim("", ""), -1) << "nobody knows";
    // The claim gets a 500, but the summary still lists event 9: it was not paid, and the player
    // can try again.
    EXPECT_EQ(claim("", waiting), -1) << "the answer was lost, and the request, too";
    EXPECT_TRUE(leagues.GetAClaimableCompletedEventModel());
    // Here the summary no longer lists event 9, so the payment went through. The lost answer
    // cannot tell the sum, and the 1200 come from the bonus_chips of the reward data fetched
    // earlier.
    EXPECT_EQ(claim("", "{}"), 1200) << "only the answer was lost";
    EXPECT_FALSE(leagues.GetAClaimableCompletedEventModel());
    Summarise(waiting);
    // When the answer does arrive its own sum counts: 700, not the 1200 of the reward data.
    EXPECT_EQ(claim(R"({"success": true, "bonus_chips": 700})", waiting), 700);
    // The reward is gone even though the summary on the server would still list it.
    EXPECT_FALSE(leagues.GetAClaimableCompletedEventModel());

    // Reward data with an empty prize take the event out of the claimable ones, although the
    // summary names it.
    answers["league/info"] = R"({"prize": {}})";
    Summarise(waiting);
    EXPECT_FALSE(leagues.GetAClaimableCompletedEventModel()) << "there is nothing to collect";
    EXPECT_FALSE(leagues.GetLeagueRewardPopupModel(9)) << "and nothing to show";
    TakeLog();
}

TEST_F(LeaguesManagerTest, DetailsAreThoseOfOneEventAndMayNameNoChampions) {
    // An empty list of champions is accepted. The second answer has neither champions nor league
    // details and is refused.
    answers["league/detail/1"] = R"({"all_league_rules": [], "current_league_champions": [], "season_number": 4,
        "current_league_details": {"segment_id": 3, "me": {"current_rank": {"uid": -7, "rank": 2}}}})";
    answers["league/detail/2"] = R"({"all_league_rules": []})";
    EXPECT_TRUE(Await(leagues.SendLeagueDetailRequest(1, ELeagueEvent::CHAMPIONSHIPS_101)));
    EXPECT_EQ(leagues.GetDetails(1)->SeasonNumber, 4);
    // No summary was fetched in this test, so the player's part in event 1 is known from the
    // details alone.
    EXPECT_TRUE(leagues.AmIParticipatedToEvent(1));
    EXPECT_FALSE(Await(leagues.SendLeagueDetailRequest(2, ELeagueEvent::RUDOV101)));
    // Details are held for one event at a time: asking for event 2 drops those of event 1, even
    // though the request failed.
    EXPECT_FALSE(leagues.GetDetails(1));
}

TEST_F(LeaguesManagerTest, JoinedIsToldOnceAndNeverOfThoseWhoWereInIt) {
    // Event 1 comes with a segment and event 2 without one, which sets apart who was already in.
    // The countdowns have 30 s to spare, so the frames run by the test do not tip the minutes:
    // 1830 s gives 30.
    Summarise(R"({"rules": {"min_req_level": 1}, "current_events": [
        {"event_name": "champ_101", "event_id": 1, "countdown": 1830, "segment_id": 7},
        {"event_name": "risky_101", "event_id": 2, "countdown": 1830}], "upcoming_events": [
        {"event_name": "express", "event_id": 3, "countdown_for_starting": 5430, "event_duration": 60}]})");
    // Three standings but one join: 1 was joined before, the first 2 is new, and the second 2
    // repeats it.
    for (const char* event : {"1", "2", "2"}) {
        answers[QString("league/current_rank/") + event] =
            R"({"data": {"rank": 4, "capacity": 51, "segment_id": 12, "league_number": 1, "league_group_id": 4,
                "league_group_grade_id": 2, "league_name": "risky_101", "reward_start_rank": 10, "score": 55}})";
        const auto standing = Await(leagues.SendUserLeagueAdditionalDataRequest(QString(event).toInt(), 88));
        ASSERT_TRUE(standing);
        EXPECT_EQ(standing->Rankings.MyRank, 4);
        // The last rank is the capacity, 51.
        EXPECT_EQ(standing->Rankings.LatestRank, 51);
        EXPECT_EQ(standing->Rankings.RewardsStartRank, 10);
        leagues.analytics.TriggerJoinedEvent(*standing);
    }
    // League 1, group 4, 51 players, rank 4, then 30 minutes and event 2 with segment 12. The
    // grade is told as 0, although the answer names grade id 2, because no league rules have been
    // loaded to find its place.
    EXPECT_EQ(std::exchange(telemetry.said, {}), QStringList("joined|risky_101|user_triggered|1:4:0:51:4|30|2:12"));
    EXPECT_TRUE(leagues.AmIParticipatedToEvent(2));
    leagues.analytics.TriggerSeenEvent(3, ELeagueEvent::EXPRESS101, ELeagueDirectory::Lobby);
    leagues.analytics.TriggerSeenEvent(4, ELeagueEvent::EXPRESS101, ELeagueDirectory::Lobby);
    // For an event still to come the minutes are negative: 5430 s until the start is 90.5 minutes,
    // told as -90. Its season and segment read 0:0 and the league stays empty.
    EXPECT_EQ(std::exchange(telemetry.said, {}), QStringList("seen|express|lobby||-90|0:0"))
        << "and nothing of one that is not there";
    answers["league/detail/1"] = R"({"all_league_rules": [], "current_league_champions": [],
        "current_league_details": {"segment_id": 7}})";
    Await(leagues.SendLeagueDetailRequest(1, ELeagueEvent::CHAMPIONSHIPS_101));
    leagues.analytics.TriggerClickEvent(1, ELeagueEvent::CHAMPIONSHIPS_101, ELeagueDirectory::Lobby);
    // The details carry a segment but no league number, so the league part is left empty while the
    // segment 7 is told.
    EXPECT_EQ(telemetry.said, QStringList("click|pellora_championship|lobby||30|1:7")) << "without a league";

    asked.clear();
    // Event 6 is in no summary so far. A standing for it shows that the known list is out of date.
    answers["league/current_rank/6"] = answers["league/current_rank/2"];
    Await(leagues.SendUserLeagueAdditionalDataRequest(6, 88));
    // The new summary is requested without the caller waiting for it, so some time must pass
    // before it shows up among the paths asked.
    Play(100ms);
    EXPECT_EQ(asked, QStringList({"league/current_rank/6", "league/summary"})) << "a season of which we did not know";
    answers["league/current_rank/6"] = "{}";
    // An answer without data gives no standing at all.
    EXPECT_FALSE(Await(leagues.SendUserLeagueAdditionalDataRequest(6, 88)));
    TakeLog();
}

TEST_F(LeaguesManagerTest, ASpinIsToldWithTheScoresAroundIt) {
    Summarise(R"({"rules": {"min_req_level": 1}, "current_events": [
        {"event_name": "spin_wheel", "event_id": 5, "countdown": 1830}]})");
    answers["league/detail/5"] = R"({"all_league_rules": [], "current_league_champions": [],
        "current_league_details": {"segment_id": 3, "league_number": 1, "league_group_id": 4,
            "list": [{"uid": 1, "rank": 1}, {"uid": -7, "rank": 2}], "me": {"current_rank": {"uid": -7, "rank": 2}}}})";
    Await(leagues.SendLeagueDetailRequest(5, ELeagueEvent::SPIN_WHEEL));
    // The league is written twice, once with the score before, 100, and once with the score after,
    // 250. The 2:2 are the two players of the list and the player's rank, and the closing 6 is the
    // last argument.
    leagues.analytics.TriggerDataUpdatedEventSpinWheel(5, 100, 250, 6);
    // This standing names segment 0 and no ranks. The league, the rank and segment 3 in its line
    // come from the details fetched above.
    leagues.analytics.TriggerJoinedEvent({5, 0, ELeagueEvent::SPIN_WHEEL});
    EXPECT_EQ(telemetry.said, QStringList({"spin|spin_wheel|1:4:0:2:2:100|1:4:0:2:2:250|30|5:3:6",
                                           "joined|spin_wheel|user_triggered|1:4:0:2:2|30|5:3"}));
    TakeLog();
}

// From the first look at a league to its reward, as the maker reads it: what was done, where, in which league with how
// many players, at which rank, the minutes that were left, and the season with its segment.
TEST_F(LeaguesManagerTest, EachStepOfAPlayerIsTold) {
    answers["league/info"] = reward;
    // The summary puts the player in segment 7 while the details below say 6. The lines end in
    // 8:6, so the details prevail.
    Summarise(R"({"rules": {"min_req_level": 1}, "current_events": [
        {"event_name": "risky_101", "event_id": 8, "countdown": 1830, "segment_id": 7}],
        "claimable_completed_events": [{"event_name": "risky_51", "event_id": 9}]})");
    // Grade id 32 is the third of 30, 31 and 32 and is told as 3. The list has six players and the
    // player is fifth, which gives 2:3:3:6:5.
    answers["league/detail/8"] = R"({"all_league_rules": [
            {"league_number": 2, "groups": [{"league_group_id": 3, "grades": [{"id": 30}, {"id": 31}, {"id": 32}]}]}],
        "current_league_champions": [], "current_league_details": {"segment_id": 6, "league_number": 2,
            "league_group_id": 3, "league_group_grade_id": 32, "list": [{"uid": -1, "rank": 1}, {"uid": -2, "rank": 2},
            {"uid": -3, "rank": 3}, {"uid": -4, "rank": 4}, {"uid": -7, "rank": 5}, {"uid": -8, "rank": 6}],
            "me": {"current_rank": {"uid": -7, "rank": 5}}}})";
    const ELeagueEvent risky = ELeagueEvent::RUDOV101;
    Await(leagues.SendLeagueDetailRequest(8, risky));
    const LeaguesAnalytics& teller = leagues.analytics;
    teller.TriggerSeenEvent(8, risky, ELeagueDirectory::Lobby);
    teller.TriggerClickEvent(8, risky, ELeagueDirectory::AutoOpen);
    // An eligible player with an empty text is told as success, and one who is not eligible with
    // the text given.
    teller.TriggerClickResultEvent(8, risky, true, "");
    teller.TriggerClickResultEvent(8, risky, false, "close");
    teller.TriggerOpenEvent(8, risky, ELeagueDirectory::Lobby);
    // A game is told from the standing passed in and not from the details: the raw grade id 32
    // instead of its place 3, and the capacity 51 instead of the six players listed.
    teller.TriggerDataUpdatedEventGame({8, 6, risky, 88, {2, 3, 32}, {5, 51, 10}, 4'200}, 99);
    // Event 9 is over, so its lines have 0 minutes left and take capacity, rank and segment from
    // the reward data. The grade is 0 because the loaded rules belong to event 8.
    teller.TriggerCollectClickedEvent(9, ELeagueEvent::VORID51);
    teller.TriggerClaimClickedEvent(9, ELeagueEvent::VORID51, *leagues.GetLeagueRewardPopupModel(9));
    EXPECT_EQ(
        telemetry.said,
        QStringList({"seen|risky_101|lobby|2:3:3:6:5|30|8:6", "click|risky_101|auto_open|2:3:3:6:5|30|8:6",
                     "click_result|risky_101|eligible:success|2:3:3:6:5|30|8:6",
                     "click_result|risky_101|not_eligible:close|2:3:3:6:5|30|8:6",
                     "open|risky_101|lobby|2:3:3:6:5|30|8:6", "game|risky_101|2:3:32:51:5|2:3:32:51:5:4200|30|8:6:99",
                     "reward_collect_click|risky_51|lobby|1:4:0:51:5|0|9:3",
                     "reward_collect_claim|risky_51|1200:5:5:2:3|1:4:0:51:5|0|9:3"}));
}

TEST_F(LeaguesManagerTest, ThePartnersPopupIsShownOnceForEachClaim) {
    HuaweiTournamentService partner(login, web);
    answers["huawei_popup"] = R"({"popup_type": 1, "main_text": "Join"})";
    // Not awaited on purpose: the next call comes while this request is still under way and has to
    // join it instead of sending its own.
    partner.FetchModel({});
    Await(partner.FetchModel(9));
    EXPECT_EQ(asked.size(), 1) << "one answer for both";
    EXPECT_TRUE(partner.ShouldOpen());
    partner.SetAsShownInThisSession();
    // A claim of Risky does not bring the popup back once it was shown, while a claim of the
    // championship does.
    partner.OnLeagueClaimBonusRequested(ELeagueEvent::RUDOV101);
    EXPECT_FALSE(partner.ShouldOpen());
    partner.OnLeagueClaimBonusRequested(ELeagueEvent::CHAMPIONSHIPS_101);
    EXPECT_TRUE(partner.ShouldOpen());
    // After a failed fetch the model from before is kept.
    answers["huawei_popup"] = "";
    Await(partner.FetchModel(9));
    EXPECT_TRUE(partner.Model());
    // The popup was due again since the championship claim. The missing main_text is what keeps it
    // shut now.
    answers["huawei_popup"] = R"({"popup_type": 1})";
    Await(partner.FetchModel(9));
    EXPECT_FALSE(partner.ShouldOpen());
    TakeLog();
}

TEST(LeagueModels, ReadWhatTheServiceWrites) {
    struct Range {
        const char* text;
        int32_t first;
        int32_t last;
    };
    // A single number is both ends of its range. Three parts give 0 and 0, and a part that is no
    // number gives 0 while the other is still read, as in "a-5". Ranks begin at 1, so a first rank
    // of 0 marks the text as unreadable.
    for (const auto& [text, first, last] :
         {Range{"4-10", 4, 10}, {"7", 7, 7}, {"1-2-3", 0, 0}, {"a-5", 0, 5}, {"", 0, 0}}) {
        const auto prize = LeaguePrizeByRankModel::Of({0, 0, std::vector<LeaguePrizeByRank>{{text, 5}}}).at(0);
        EXPECT_EQ(prize.ParsedMinRangeNumber, first) << text;
        EXPECT_EQ(prize.ParsedMaxRangeNumber, last) << text;
        EXPECT_EQ(prize.IsReadable(), first > 0) << text;
    }
    EXPECT_EQ(LeagueHelpers::GetELeagueChest("EPIC"), ELeagueChest::Epic);
    EXPECT_EQ(LeagueHelpers::GetELeagueChest(""), ELeagueChest::None);
    EXPECT_EQ(LeagueHelpers::GetLeagueGroupNameByGroupId(5), "unknown");
    // Without a valid grade the full name is a null string, not a name with the grade left out.
    EXPECT_TRUE(LeagueHelpers::GetLeagueGroupFullName(2, -1).isNull());
    EXPECT_TRUE(LeagueHelpers::GetLeagueGroupFullName(2, 3).endsWith(" - 3"));
}

TEST(LeagueModels, ListTheGroupsOfAllLeagues) {
    const auto group = [](int32_t id, std::vector<LeagueGroupGrade> grades) {
        return LeagueGroup{id, "", 50, {}, grades};
    };
    LeagueDetailResponse answer;
    // Out of order and with repeats on purpose: league 2 stands first, league 0 has group 0 twice,
    // and league 1 comes twice. Some groups have no grades.
    answer.all_league_rules = {{2, {group(1, {{21}}), group(2, {{22}, {23}})}},
                               {0, {group(0, {{1}}), group(0, {})}},
                               {1, {group(1, {{11}, {12}}), group(2, {}), group(3, {})}},
                               {1, {group(4, {})}}};
    answer.current_league_champions.emplace();
    const LeagueDetailsModel details(1, ELeagueEvent::CHAMPIONSHIPS_101, answer);
    // Written as league/group and the range of grades, with one text for each cell, so a single
    // comparison covers both the grouping and the order.
    QStringList cells;
    for (const auto& cell : details.GetAllLeaguesCellModels()) {
        QString text;
        for (const LeagueGroupModel& each : cell)
            text += QString("%1/%2 %3 ").arg(each.ParentLeagueId).arg(each.Id).arg(each.GradesRange());
        cells += text;
    }
    // League 0 has a cell of its own. The others are gathered by group, with league 1 before 2, so
    // group 1 of both leagues shares a cell. The repeated group 0 and the second entry of league 1
    // with its group 4 do not appear, and a group without grades shows the range 1.
    EXPECT_EQ(cells, QStringList({"0/0 1 ", "1/1 1-2 2/1 1 ", "1/2 1 2/2 1-2 ", "1/3 1 "}));
    // The number is the place in the group and not the id: 12 is the second of 11 and 12, and 13
    // is not found.
    EXPECT_EQ(details.GetGradeNumber({1, 1, 12}), 2);
    EXPECT_EQ(details.GetGradeNumber({1, 1, 13}), -1);
    EXPECT_EQ(details.ShownGrade({1, 1, 12}), 2);
    EXPECT_EQ(details.ShownGrade({1, 1, 13}), 13) << "better than none";
    EXPECT_EQ(details.GetLeagueGroupModel(1, 1)->RewardsStartRank(), 1);
}
