#pragma once

#include "standin/Desk.h"

// Tournaments: what a player has won in one run lies with his account.
class TournamentDesk : public Desk {
public:
    using Desk::Desk;

    bool Handle(Session& session, const Envelope& request) override;
    void OnLogin(Account& account, LoginResponse& answer) override;
    void OnReturn(Session& session, const ServerTable& table) override;

private:
    void Enter(Session& session);
    void JoinRoom(Session& session, int64_t roomId);
    void Retry(Session& session);
    void Claim(Session& session);
};
