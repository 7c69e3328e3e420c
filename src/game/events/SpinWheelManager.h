#pragma once

#include "game/events/SpinWheelService.h"

// Both wheels.
class SpinWheelManager {
public:
    explicit SpinWheelManager(const SpinWheelGround& ground)
        : league(SpinWheelKind::League, ground),
          fortuneTeller(SpinWheelKind::FortuneTeller, ground, &league) {}

    SpinWheelService league;
    SpinWheelService fortuneTeller;

    SpinWheelService& Of(SpinWheelKind kind) { return kind == SpinWheelKind::League ? league : fortuneTeller; }
};
