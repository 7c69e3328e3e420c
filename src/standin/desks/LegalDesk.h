#pragma once

#include "standin/Desk.h"

// New terms and a new privacy policy are marked as new until the player has taken note of them.
class LegalDesk : public Desk {
public:
    using Desk::Desk;

    void OnLogin(Account& account, LoginResponse& answer) override;
    bool Handle(Session& session, const Envelope& request) override;
};
