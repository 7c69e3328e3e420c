#pragma once

#include "game/messages/RiskyMessages.h"
#include "standin/Desk.h"

// Risky and Vorid51, which have rooms of their own and are not always open.
class RiskyDesk : public Desk {
public:
    using Desk::Desk;

    bool Handle(Session& session, const Envelope& request) override;
    void OnLogin(Account& account, LoginResponse& answer) override;
    void OnReturn(Session& session, const ServerTable& table) override;

private:
    static std::vector<RiskyRoom> Rooms(GameType mode);
    static void Enter(Session& session, GameType mode);
    void PlayNow(Session& session);
};
