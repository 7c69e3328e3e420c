#pragma once

#include "standin/Desk.h"

// Tables that are in no list: a player comes there after a friend, or by the table's code.
class FriendsTables : public Desk {
public:
    static constexpr int32_t OpenCode = 4321; // a companion always waits there

    using Desk::Desk;

    bool Handle(Session& session, const Envelope& request) override;
    void OnLogin(Account& account, LoginResponse& answer) override;

private:
    void OpenTable();
    void JoinByPassword(Session& session, int64_t password);
};
