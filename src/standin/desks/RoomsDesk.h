#pragma once

#include "standin/Desk.h"

// The rooms and their tables. A room is never empty: companions sit there and wait.
class RoomsDesk : public Desk {
public:
    using Desk::Desk;

    bool Handle(Session& session, const Envelope& request) override;
    void OnLogin(Account& account, LoginResponse& answer) override;
    void OnReturn(Session& session, const ServerTable& table) override;

private:
    bool HandleTables(Session& session, const Envelope& request);
    void TellTables(Session& session);
    void FillRoom(const Room& room);
    void OpenVoiceTable(const Room& room);
    void PlayNow(Session& session);
    void LetTalk(Session& session);
    void PlayAsChosen(Session& session);
    void ShowTable(Session& session);
    void Invite(Session& session);
    void CreateTable(Session& session, const CreateTableRequest& wanted);
    TableOptions OptionsOf(const Session& session) const;
};
