#pragma once

#include "game/Client.h"
#include "game/social/SocialModels.h"

// Reports of requests for a seat at a voice table, and of the owners' answers.
struct JoinRequestReports {
    static void OnInvitationAccepted(const Client& client, int64_t tableId); // to a table without voice chat
    static void OnAsked(const Client& client, const JoinVoiceBasicRequestModel& request);
    static void OnAnswered(const Client& client, const JoinVoiceBasicRequestModel& request, bool isAccepted);
};
