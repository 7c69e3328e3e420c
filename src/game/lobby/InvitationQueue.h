#pragma once

#include "game/connection/GameService.h"
#include "game/social/SocialModels.h"

#include <deque>

// Other players who want to play with this one, in the order in which they asked. Between two logins there are ten at
// most; further ones are dropped.
class InvitationQueue {
public:
    static constexpr int MaxPopupSessionCount = 10;

    explicit InvitationQueue(GameService& game);

    void Add(InvitationIncomingResponse invitation);
    std::optional<InvitationIncomingResponse> Take();
    void Clear() { _waiting.clear(); }

    // At a voice table the owner is asked for a seat.
    static JoinVoiceBasicRequestModel SeatRequestOf(const InvitationIncomingResponse& invitation);

private:
    std::deque<InvitationIncomingResponse> _waiting;
    int _addedSinceLogin = 0;

public:
    Lifetime lifetime;
};
