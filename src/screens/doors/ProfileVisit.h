#pragma once

#include "game/social/SocialModels.h"

// Anybody's profile; without an id the player's own.
struct ProfileVisit {
    using Result = void;

    QString UserId;
    UserProfileViewOptions Options;
    QString ChatLogs;                     // of the table, for a report
    std::optional<ReportMessage> Message; // that is reported
};
