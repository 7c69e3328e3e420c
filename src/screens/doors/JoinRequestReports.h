#pragma once

#include "game/Client.h"
#include "game/social/SocialModels.h"

// Reports whom players ask for a seat at a table where people talk, and what comes of it.
struct JoinRequestReports {
    static void OnInvitationAccepted(const Client& client, int64_t tableId); // to a table where nobody talks
    static void OnAsked(const Client& client, const JoinVoiceBasicRequestModel& request);
    static void OnAnswered(const Client& client, const JoinVoiceBasicRequestModel& request, bool isAccepted);
};
