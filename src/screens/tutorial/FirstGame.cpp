#include "screens/tutorial/FirstGame.h"

#include "engine/popups/InfoBar.h"
#include "game/foundation/localization/Localization.h"
#include "game/messages/TurnMessages.h"
#include "game/player/analytics/Analytics.h"

using enum HostessPosition;
using enum HostessState;

Task<void> FirstGame::Teach() {
    view.SetCaption(Localization::Localized("room_name_20"));
    if (!isFirstTime)
        guide.AllowToLeave();
    co_await Deal("b3",
                  {{"b8 k8 y8", {0, 0}},
                   {"y1 y2", {6, 0}},
                   {"y4 y5", {8, 0}},
                   {"b9 k9 y9", {13, 0}},
                   {"k3 k3'", {0, 1}},
                   {"r12 r11", {3, 1}},
                   {"r9 r8", {5, 1}},
                   {"b12 b13 b1", {10, 1}},
                   {"b10 k13", {14, 1}}},
                  Seat::Left);
    if (isFirstTime)
        co_await AcceptTerms();
    guide.AllowToLeave();
    co_await Read("tutorial_page_1", CenterMidRight);
    co_await TakeAndGiveBack();
    co_await ReachTheLimit();
    co_await OpenAndDiscard();
    co_await WatchTheOthers();
    co_await OpenMore();
    co_await WinTheOkey();
}

Task<void> FirstGame::AcceptTerms() {
    Analytics::OnTosShown();
    co_await Read("tutorial_page_0", CenterMidRight, Happy, "accept");
    Analytics::OnTosAccepted();
}

Task<void> FirstGame::TakeAndGiveBack() {
    co_await Throw(Seat::Left, "y3");
    co_await Say("tutorial_page_2", CenterRight);
    Light("y1 y2 y3 y4 y5", {Spot::LeftPile});
    co_await LetTake("y3", {"y1 y2 y3 y4 y5", {6, 0}});
    co_await BeSilent();

    co_await Say("tutorial_page_3", CenterRight, Sad);
    Light("", {Spot::GiveBack, Spot::Score});
    co_await LetGiveBack();
    co_await BeSilent();
}

Task<void> FirstGame::ReachTheLimit() {
    co_await Say("tutorial_page_4", CenterLeft);
    Light("r12 r11 r10 r9 r8", {Spot::DrawPile});
    co_await LetDraw("r10", {"r12 r11 r10 r9 r8", {3, 1}}, 19);
    co_await BeSilent();

    Light("b8 k8 y8 b9 k9 y9 r12 r11 r10 r9 r8", {Spot::Score});
    co_await Read("tutorial_page_5", CenterLeft);
}

Task<void> FirstGame::OpenAndDiscard() {
    co_await Say("tutorial_page_6", CenterLeft);
    Light("b8 k8 y8 b9 k9 y9 r12 r11 r10 r9 r8", {Spot::OpenRuns});
    co_await LetPress(TaughtMove::OpenRuns, Spot::OpenRuns, "r8");
    co_await BeSilent();

    Light("b12 b13 b1");
    co_await Read("tutorial_page_7", CenterRight, Sad);

    co_await Say("tutorial_page_8", CenterMidLeft);
    Light("b1", {Spot::RightPile});
    co_await LetThrow("b1", 101);
    co_await BeSilent();
}

// One player throws a tile that fits on the board, another opens with pairs.
Task<void> FirstGame::WatchTheOthers() {
    Lighten();
    co_await Draw(Seat::Right, 18);
    co_await Throw(Seat::Right, "r9'");
    table->Punish({{}, IdOf(Seat::Right), 101, InGameNotification::JoinableTileThrown, {}});
    InfoBar::Instance().TriggerPersistentMessage(Localization::Localized("tutorial_notification_bar_text"));
    _notice = Undo([] { InfoBar::Instance().HidePersistentMessage(); });
    Light("b9 k9 y9 r9'", {Spot::RightSeat});
    co_await Read("tutorial_page_9", BottomMidRight);
    _notice = {};

    Lighten();
    co_await Draw(Seat::Top, 17);
    Open(Seat::Top, {"r1 r1'", "b3 k13'", "k4 k4'", "y6 y6'", "r7 r7'"});
    NotificationAlert().TriggerAlert(InGameNotification::OpenedPairSets,
                                     {Localization::Localized("tutorial_name_top_short"), "5"});
    co_await Delay(1s);
    co_await Throw(Seat::Top, "b13'", 5);
    co_await Draw(Seat::Left, 16);
    co_await Throw(Seat::Left, "k5");
    BeginTurn();
}

Task<void> FirstGame::OpenMore() {
    co_await Say("tutorial_page_10", CenterLeft);
    Light("y1 y2 y3' y4 y5", {Spot::DrawPile});
    co_await LetDraw("y3'", {"y1 y2 y3' y4 y5", {6, 0}}, 16);
    co_await BeSilent();

    co_await Say("tutorial_page_11", CenterLeft);
    Light("y1 y2 y3' y4 y5", {Spot::OpenRuns});
    co_await LetPress(TaughtMove::OpenRuns, Spot::OpenRuns, "y5");
    co_await BeSilent();

    co_await Say("tutorial_page_12", CenterLeft);
    Light("k3 k3'", {Spot::OpenPairs});
    co_await LetPress(TaughtMove::OpenPairs, Spot::OpenPairs, "k3'");
    co_await BeSilent();
}

Task<void> FirstGame::WinTheOkey() {
    co_await Say("tutorial_page_13", CenterLeft);
    Light("b3 k13' k13", {Spot::Join});
    co_await LetJoin("b3", {"b3 b12 b13", {9, 1}});
    co_await BeSilent();

    co_await Say("tutorial_page_14", CenterLeft);
    Light("b3 b12 b13", {Spot::OpenRuns});
    co_await LetPress(TaughtMove::OpenRuns, Spot::OpenRuns, "b13");
    co_await BeSilent();

    co_await Say("tutorial_page_15", CenterLeft);
    Light("b10", {Spot::Indicator});
    co_await LetFinish("b10");
    co_await BeSilent();
}
