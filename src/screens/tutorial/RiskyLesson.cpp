#include "screens/tutorial/RiskyLesson.h"

#include "game/foundation/localization/Localization.h"
#include "game/lobby/RiskyMode.h"
#include "game/player/analytics/Analytics.h"

using enum HostessPosition;

Task<void> RiskyLesson::Teach() {
    Report();
    if (!isFirstTime)
        guide.AllowToLeave();
    view.SetMultiplier(1);
    co_await Deal("y3",
                  {{"b8 k8 y8", {0, 0}},
                   {"y5 y6", {6, 0}},
                   {"y8' y9'", {8, 0}},
                   {"b9 k9 y9", {13, 0}},
                   {"k3 b3 r3", {0, 1}},
                   {"r8 r9", {4, 1}},
                   {"r11 r12", {6, 1}},
                   {"b1 b1'", {11, 1}},
                   {"b10 k13", {14, 1}}},
                  Seat::Player);
    co_await OpenThreeMultipliers();
    co_await WatchTheOthers();
    co_await DrawTheOkey();
    co_await Finish();
}

void RiskyLesson::Report() const {
    RiskyMode::Of(GameType::Risky)
        ->Track(client.rooms, nullptr, {.Kingdom = "tutorial", .Phylum = "seen", .Genus = Analytics::GetUserInfo()});
}

Task<void> RiskyLesson::Raise(int32_t multiplier) {
    view.SetMultiplier(multiplier);
    co_await Until([this] { return !view.IsStakeRising(); });
}

Task<void> RiskyLesson::OpenThreeMultipliers() {
    co_await Say("risky_tutorial_page_1", CenterLeft);
    Light("r8 r9 r10 r11 r12", {Spot::DrawPile});
    co_await LetDraw("r10", {"r8 r9 r10 r11 r12", {4, 1}}, 19);
    co_await BeSilent();

    Light("k3 b3 r3");
    co_await Read("risky_tutorial_page_2", CenterLeft);

    co_await Say("risky_tutorial_page_3", CenterLeft);
    Light("b8 k8 y8 b9 k9 y9 k3 b3 r3 r8 r9 r10 r11 r12", {Spot::OpenRuns});
    co_await LetPress(TaughtMove::OpenRuns, Spot::OpenRuns, "r8");
    co_await BeSilent();

    co_await Say("risky_tutorial_page_4", CenterMidLeft);
    Light("b10", {Spot::RightPile});
    co_await LetThrow("b10", 110);
    co_await BeSilent();
    Lighten();
    co_await Raise(4);

    guide.AllowToLeave();
    Light("", {Spot::Stake, Spot::Multiplier});
    co_await Read("risky_tutorial_page_5", CenterMidRight);
}

Task<void> RiskyLesson::WatchTheOthers() {
    Lighten();
    co_await Draw(Seat::Right, 18);
    co_await Throw(Seat::Right, "b5");
    co_await Draw(Seat::Top, 17);
    Open(Seat::Top, {"r1 r1'", "k7 k7'", "k4 k4'", "k2 k2'", "r7 r7'"});
    NotificationAlert().TriggerAlert(InGameNotification::OpenedPairSets,
                                     {Localization::Localized("tutorial_name_top_short"), "5"});
    co_await Delay(1s);
    co_await Throw(Seat::Top, "b13", 5);
    co_await Draw(Seat::Left, 16);
    co_await Throw(Seat::Left, "k1");
    BeginTurn();
}

Task<void> RiskyLesson::DrawTheOkey() {
    co_await Say("risky_tutorial_page_6", CenterLeft);
    Light("y5 y6 y3 y8' y9'", {Spot::DrawPile});
    co_await LetDraw("y3", {"y5 y6 y3 y8' y9'", {6, 0}}, 15);
    co_await BeSilent();

    co_await Say("risky_tutorial_page_7", CenterLeft);
    Light("y5 y6 y3 y8' y9'", {Spot::OpenRuns});
    co_await LetPress(TaughtMove::OpenRuns, Spot::OpenRuns, "y5");
    co_await BeSilent();

    co_await Say("risky_tutorial_page_8", CenterLeft);
    Light("b1 b1'", {Spot::OpenPairs});
    co_await LetPress(TaughtMove::OpenPairs, Spot::OpenPairs, "b1'");
    co_await BeSilent();
}

Task<void> RiskyLesson::Finish() {
    co_await Say("risky_tutorial_page_9", CenterLeft);
    Light("k13", {Spot::Indicator});
    co_await LetFinish("k13");
    co_await BeSilent();
    Lighten();
    co_await Raise(5);

    Light("y5 y6 y3 y8' y9'", {Spot::Stake, Spot::Multiplier});
    co_await Read("risky_tutorial_page_10", CenterRight);
}
