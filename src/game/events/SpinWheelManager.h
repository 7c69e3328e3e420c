/*
 * Owns both wheels, built on the same ground, and picks one by kind.
 */
#pragma once

#include "game/events/SpinWheelService.h"

// The league's wheel and the fortune teller's.
class SpinWheelManager {
public:
    explicit SpinWheelManager(const SpinWheelGround& ground)
        : league(SpinWheelKind::League, ground),
          fortuneTeller(SpinWheelKind::FortuneTeller, ground, &league) {}

    // Must stay declared before fortuneTeller, which receives its address and so is destroyed
    // first.
    SpinWheelService league;
    SpinWheelService fortuneTeller;

    SpinWheelService& Of(SpinWheelKind kind) { return kind == SpinWheelKind::League ? league : fortuneTeller; }
};
