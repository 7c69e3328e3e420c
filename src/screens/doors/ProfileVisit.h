#pragma once

#include <QString>

// Anybody's profile; without an id the player's own.
struct ProfileVisit {
    using Result = void;

    QString UserId;
};
