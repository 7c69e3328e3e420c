#pragma once

#include "game/player/VipService.h"

#include <QPointF>

// The player has reached a new VIP grade. Its badge flies to that of the HUD, which is hidden meanwhile.
struct VipLevelUpVisit {
    using Result = void;

    VipProgressData Before;
    QPointF Badge; // the middle of the HUD's
};
