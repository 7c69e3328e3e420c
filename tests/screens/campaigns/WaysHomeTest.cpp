/*
 * Walks between the menu, lobbies, tables and store and checks which campaign location each
 * arrival counts as. The constructor places one campaign at each location; when shown, it writes
 * down the location's name and stays open until Places ends it. The walking helpers wait for the
 * target view to settle, and the test then reads Places after each leg. Since the way back decides
 * the location, the legs build on one another and their order matters.
 */
#include "app/Journey.h"
#include "game/connection/GameService.h"
#include "game/foundation/preferences/Prefs.h"
#include "game/messages/TableMessages.h"
#include "screens/doors/LessonVisit.h"
#include "screens/risky/RiskyLobbyView.h"
#include "screens/store/StoreView.h"
#include "screens/table/felt/TableView.h"
#include "screens/tournament/TournamentLobbyView.h"

namespace {

// Something waits for the player at each place, notes that he has come there, and lets nothing else come.
class WaysHome : public Journey {
protected:
    WaysHome()
        : Journey({.StartTime = 1s,
                   .CompanionTime = 50ms,
                   .InvitationTime = 24h,
                   .Seed = 5,
                   .Words = {{{"player", "level"}, "24"}, {{"event", "bonus"}, "coming"}}}) {
        for (const LessonKind lesson : {LessonKind::Risky, LessonKind::Tournament})
            application.client.prefs.SetBool(LessonVisit::KeyOf(lesson), true);
        // Counts up to None, so None must stay the last location for all others to be covered.
        for (int place = 0; place < static_cast<int>(CampaignShowLocation::None); ++place) {
            const auto location = static_cast<CampaignShowLocation>(place);
            Campaigns::Instance().Add({.Id = 1, .Priority = 5'000, .Locations = {location}, .Show = [=, this] {
                                           _places += NameOf(location);
                                           _stay = std::make_unique<TaskSource<Campaign::Flight>>();
                                           // The task stays unfinished until Places completes it,
                                           // which keeps this campaign open and the queue behind
                                           // it waiting.
                                           return _stay->GetTask();
                                       }});
        }
        Campaigns::Instance().isQuiet = false;
    }

    QString Places() { // since the last call
        // Leaves the place before the campaign ends; otherwise its end could let the next one open
        // at the same place.
        Campaigns::Instance().Leave();
        // Taken out of the member before Set, so a campaign that opens during Set would keep its
        // own new source. The nullopt means there is no flight of chips to wait for.
        if (const auto stay = std::exchange(_stay, nullptr))
            stay->Set(std::nullopt);
        return std::exchange(_places, {}).join(' ');
    }
    template <class View> void GoTo(const char* button) {
        Tap(button);
        WaitFor([this] { return Sees<View>() && IsSettled(); });
        Play(1s);
    }
    template <class View> void GoBackTo() {
        TapButton(Symbol("back"));
        ArriveAt<View>();
    }
    // The table has a campaign of its own, which is awaited and ended first. Otherwise \"Game\"
    // would mix with the name noted on arrival.
    template <class View> void PlayAndLeaveTo(const char* button) {
        GoTo<TableView>(button);
        WaitFor([this] { return !_places.isEmpty(); });
        EXPECT_EQ(Places(), "Game");
        application.client.game.Send(LeaveTableRequest{true});
        ArriveAt<View>();
    }

private:
    bool IsSettled() { return !application.transition.IsActive() && !application.tileTransition.IsActive(); }
    template <class View> void ArriveAt() {
        // The table must be gone as well, because the view behind it may already be found while it
        // closes.
        WaitFor([this] { return !Sees<TableView>() && Sees<View>() && IsSettled(); });
        Play(1s);
    }

    QStringList _places;
    std::unique_ptr<TaskSource<Campaign::Flight>> _stay;
};

} // namespace

TEST_F(WaysHome, DecideWhatIsOffered) {
    TapButton(Symbol("shop"));
    WaitFor([this] { return Sees<StoreView>(); });
    GoBackTo<MainView>();
    EXPECT_EQ(Places(), "MainFirstEnter") << "from the store";
    PlayAndLeaveTo<MainView>("ui_menu_play_now");
    EXPECT_EQ(Places(), "MainAfterGame");
    EnterLobby();
    // Entering the lobby from the menu brings nothing; it takes a game played from there to give
    // LobbyAfterGame.
    EXPECT_EQ(Places(), "");
    PlayAndLeaveTo<LobbyView>("ui_menu_play_now");
    EXPECT_EQ(Places(), "LobbyAfterGame");
    GoBackTo<MainView>();
    EXPECT_EQ(Places(), "MainAfterLobby");
    GoTo<RiskyLobbyView>("ui_menu_risky");
    PlayAndLeaveTo<RiskyLobbyView>("play_now_pascal");
    EXPECT_EQ(Places(), "RiskyLobbyAfterGame");
    GoBackTo<MainView>();
    EXPECT_EQ(Places(), "MainAfterLobby");
    PlayAndLeaveTo<MainView>("ui_menu_play_now");
    EXPECT_EQ(Places(), "MainAfterGame") << "the lobby of before is forgotten";
    GoTo<TournamentLobbyView>("ui_menu_tournament_solo");
    GoBackTo<MainView>();
    EXPECT_EQ(Places(), "MainAfterTournament");
    TakeLog();
}
