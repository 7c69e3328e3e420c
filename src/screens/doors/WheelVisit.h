#pragma once

#include "game/events/SpinWheelModels.h"
#include "sdk/core/Single.h"
#include "sdk/core/Task.h"

#include <functional>

struct WheelVisit {
    ESpinWheelDirectory From = ESpinWheelDirectory::Lobby;
    SpinWheelKind Wheel = SpinWheelKind::League;
    int32_t Bonus = 0; // of the reward that has led here; the first step's multiplier has it already
    // The player wants to leave. The wheel closes when this has ended, whatever came of it.
    std::function<Task<void>()> BeforeClosing = {};
};

struct WheelEnd {
    bool HasOpened = false; // or he has been told why it could not
    Task<void> Landed;      // ends when what he has won is in the HUD, or at once if that is nothing
};

// The way to a wheel, above the menu or a lobby. It ends when the wheel has closed for good: while the player buys
// tickets it goes and comes back. Its room fills it.
//
//     const WheelEnd end = co_await WheelDoor::Instance().Open({.From = ESpinWheelDirectory::DeepLink});
class WheelDoor : public Single<WheelDoor> {
public:
    std::function<Task<WheelEnd>(WheelVisit visit)> Open;
};
