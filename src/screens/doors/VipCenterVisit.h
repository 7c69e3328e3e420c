#pragma once

#include <QString>

// What the player's VIP grade brings, and the others.
struct VipCenterVisit {
    using Result = void;

    QString From = "main"; // the place that reports name
};
