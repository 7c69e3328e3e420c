#pragma once

#include "game/foundation/web/EventRecords.h"

// The player has reached a new VIP grade.
struct VipLevelUpVisit {
    using Result = void;

    VipGradeType Grade = VipGradeType::Bronze;
};
