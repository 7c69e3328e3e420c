#pragma once

#include <QString>

// What the player's VIP grade brings, and what the other grades bring.
struct VipCenterVisit {
    using Result = void;

    QString From = "main"; // for reports
};
