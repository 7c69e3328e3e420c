#include "screens/tutorial/TournamentLesson.h"

#include "engine/popups/InfoBar.h"
#include "game/foundation/localization/Localization.h"
#include "game/messages/TurnMessages.h"

using enum HostessPosition;
using enum HostessState;

namespace {

constexpr auto ownSets = "k10 k11 r12 k13 r1 r2' r3 r4 r5 b5 k5 y5 r2 b2 k2 y2 y6 y7 y8 y9";
constexpr auto ownSetsAndDiscard = "k10 k11 r12 k13 r1 r2' r3 r4 r5 b5 k5 y5 r2 b2 k2 y2 y6 y7 y8 y9 b3";

} // namespace

Task<void> TournamentLesson::Teach() {
    if (!isFirstTime)
        guide.AllowToLeave();
    view.SetStage(1, 0, 0);
    co_await Deal("r12",
                  {{"k10 k11 r12", {0, 0}},
                   {"r1 r2' r4", {5, 0}},
                   {"r5 b5 k5 y5", {11, 0}},
                   {"r2 b2 k2 y2", {0, 1}},
                   {"y6 y7 y8 y9", {5, 1}},
                   {"r7 b3 y1", {11, 1}}},
                  Seat::Left);
    co_await Read("tournament_tutorial_page_1", CenterMidRight);
    co_await TakeInVain();
    co_await DrawAndDiscard();
    co_await WatchTheOthers();
    co_await OpenWithATakenTile();
    co_await LoseTheOkey();
    co_await Finish();
}

Task<void> TournamentLesson::TakeInVain() {
    co_await Throw(Seat::Left, "y10");
    co_await Say("tournament_tutorial_page_2", CenterRight);
    Light("y6 y7 y8 y9 y10", {Spot::LeftPile});
    co_await LetTake("y10", {"y6 y7 y8 y9 y10", {5, 1}});
    co_await BeSilent();

    co_await Say("tournament_tutorial_page_3", CenterRight, Sad);
    Light("", {Spot::GiveBack, Spot::Score});
    co_await LetGiveBack();
    co_await BeSilent();
}

Task<void> TournamentLesson::DrawAndDiscard() {
    co_await Say("tournament_tutorial_page_4", CenterLeft);
    Light("k10 k11 r12 k13", {Spot::DrawPile});
    co_await LetDraw("k13", {"k10 k11 r12 k13", {0, 0}}, 19);
    co_await BeSilent();

    co_await Say("tournament_tutorial_page_5", CenterMidLeft);
    Light("y1", {Spot::RightPile});
    co_await LetThrow("y1");
    co_await BeSilent();
}

Task<void> TournamentLesson::WatchTheOthers() {
    Lighten();
    co_await Draw(Seat::Right, 18);
    co_await Throw(Seat::Right, "b5'");
    co_await Draw(Seat::Top, 17);
    co_await Throw(Seat::Top, "b7");
    guide.AllowToLeave();
    co_await Draw(Seat::Left, 16);
    co_await Throw(Seat::Left, "r3");
    BeginTurn();
}

Task<void> TournamentLesson::OpenWithATakenTile() {
    co_await Say("tournament_tutorial_page_6", CenterRight);
    Light("r1 r2' r3 r4", {Spot::LeftPile});
    co_await LetTake("r3", {"r1 r2' r3 r4", {5, 0}});
    co_await BeSilent();

    co_await Say("tournament_tutorial_page_7", CenterLeft);
    Light(ownSets, {Spot::OpenRuns});
    co_await LetPress(TaughtMove::OpenRuns, Spot::OpenRuns, "y9");
    co_await BeSilent();
    co_await Delay(1s);

    co_await Say("tournament_tutorial_page_8", BottomLeft);
    Light(ownSetsAndDiscard, {Spot::RightPile});
    co_await LetThrow("b3", 114);
    co_await BeSilent();
}

// The next player has the tile that the okey replaces, and takes the okey.
Task<void> TournamentLesson::LoseTheOkey() {
    Lighten();
    co_await Draw(Seat::Right, 15);
    constexpr int32_t columnOfTwelve = 11;
    table->Join({{}, IdOf(Seat::Right), IdOf(QString("k12")), BoardRows::ToServer(0), columnOfTwelve});
    co_await Delay(300ms);
    const std::vector<const char*> opened{"r13 k13' b13'", "y10' y11' y12", "r6' r7' r8' r9'", "b6 b7' b8'"};
    Open(Seat::Right, opened);
    co_await Delay(2s);
    co_await Throw(Seat::Right, "r9", 139);
    table->Punish({{}, IdOf(Seat::Player), 101, InGameNotification::OkeyTileCaptured, IdOf(Seat::Right)});
    InfoBar::Instance().TriggerPersistentMessage(Localization::Localized("tournament_tutorial_notification_bar_text"));
    _notice = Undo([] { InfoBar::Instance().HidePersistentMessage(); });
    Light("k10 k11 k12 k13 " + QStringList(opened.begin(), opened.end()).join(' '), {Spot::OwnSeat});
    co_await Read("tournament_tutorial_page_9", CenterRight, Sad);
    _notice = {};

    Lighten();
    co_await Draw(Seat::Top, 14);
    co_await Throw(Seat::Top, "b13");
    co_await Draw(Seat::Left, 13);
    co_await Throw(Seat::Left, "k1");
    BeginTurn();
}

Task<void> TournamentLesson::Finish() {
    co_await Say("tournament_tutorial_page_10", CenterLeft);
    Light("k9'", {Spot::DrawPile});
    co_await LetDraw("k9'", {"k9'", {7, 0}}, 12);
    co_await BeSilent();

    co_await Say("tournament_tutorial_page_11", CenterLeft);
    Light("k9'", {Spot::Join});
    co_await LetPress(TaughtMove::Join, Spot::Join, "k9'");
    co_await BeSilent();

    co_await Say("tournament_tutorial_page_12", CenterLeft);
    Light("r7", {Spot::Indicator});
    co_await LetFinish("r7");
    co_await BeSilent();
}
