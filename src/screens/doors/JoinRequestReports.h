#pragma once

#include "game/player/CurrentUser.h"
#include "game/social/SocialModels.h"

// Reports whom players ask for a seat at a table where people talk, and what comes of it.
struct JoinRequestReports {
    static void OnAsked(const CurrentUser& user, const JoinVoiceBasicRequestModel& request);
    static void OnAnswered(const CurrentUser& user, const JoinVoiceBasicRequestModel& request, bool isAccepted);
};
