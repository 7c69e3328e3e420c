#pragma once

#include "game/events/SpinWheelModels.h"
#include "sdk/core/Single.h"
#include "sdk/core/Task.h"

#include <functional>

struct WheelVisit {
    ESpinWheelDirectory From = ESpinWheelDirectory::Lobby;
    SpinWheelKind Wheel = SpinWheelKind::League;
    int32_t Bonus = 0; // of the reward that has led here; already contained in the first step's multiplier
    // Runs when the player wants to leave. The wheel closes when this has ended, even if it failed.
    std::function<Task<void>()> BeforeClosing = {};
};

struct WheelEnd {
    bool HasOpened = false; // if not, a player who has asked for it has been told why
    Task<void> Landed;      // ends when the prizes are in the HUD, or at once without any
};

// The way to a wheel, above the menu or a lobby. `Open` ends when the wheel has closed for good: it also closes for a
// while when the player buys tickets. The wheel's module fills the functions.
//
//     const WheelEnd end = co_await WheelDoor::Instance().Open({.From = ESpinWheelDirectory::DeepLink});
class WheelDoor : public Single<WheelDoor> {
public:
    std::function<Task<WheelEnd>(WheelVisit visit)> Open;
};
