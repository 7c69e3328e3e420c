#pragma once

#include "game/foundation/web/EventRecords.h"

// Two wheels turn by the same rules: the one of the menu, whose prizes count for a league, and the fortune teller's.
NAMED_ENUM(SpinWheelKind, League, FortuneTeller)

// From where the player comes, as reports name it.
NAMED_ENUM(ESpinWheelDirectory, Lobby, AutoOpen, TutorialPopup, DeepLink, Store, FortuneTellerLobby)

NAMED_ENUM(SpinWheelStepState, Locked, Unlocked, Completed)

struct SpinWheelStepModel {
    SpinWheelStep Data;
    SpinWheelStepState State = SpinWheelStepState::Locked;
};

// A wheel as the player sees it. When its track is used up, it shows the next track, locked.
struct SpinWheelModel {
    bool StepsDepleted = false;
    SpinWheelTheme CurrentTheme = SpinWheelTheme::Earth;
    size_t CurrentStepIndex = 0;
    std::vector<SpinWheelStepModel> StepModels;
    int32_t ResetPrice = 0;       // in tickets
    std::vector<int64_t> Rewards; // of the slices, before the step multiplies them
    int32_t Multiplier = 1;       // of the step
    bool HasDepletedPurchasedOnce = false;

    const SpinWheelStep& CurrentStep() const { return StepModels.at(CurrentStepIndex).Data; }
    size_t SliceOf(int64_t reward) const; // the first of equal ones; the nearest if none has it
};
