#pragma once

#include "game/social/SocialModels.h"

// Anybody's profile; without an id the player's own.
struct ProfileVisit {
    using Result = void;

    QString UserId;
    UserProfileViewOptions Options;
    QString ChatLogs;                     // of the table; attached when the player is reported
    std::optional<ReportMessage> Message; // the message to be reported
};
