#pragma once

#include "standin/game/Session.h"

class GameServer;

// Who wants a seat at a voice table asks its owner first.
class VoiceDoor {
public:
    VoiceDoor(GameServer& server, AccountStore& accounts) : _server(server), _accounts(accounts) {}

    bool Handle(Session& session, const Envelope& request); // false if the request is about something else
    void Forget(int64_t askerId);

private:
    struct Knock {
        int64_t askerId;
        int64_t tableId;
        bool isAccepted = false;
    };

    void OnKnock(Session& session, int64_t tableId);
    Task<void> AcceptLater(int64_t askerId, int64_t tableId);
    void Decide(int64_t askerId, int64_t tableId, bool isAccepted);
    void TellOwner(int64_t tableId);
    void SitDown(Session& session, const JoinRoomAndTableRequest& request);

    GameServer& _server;
    AccountStore& _accounts;
    std::vector<Knock> _knocks;

public:
    Lifetime lifetime;
};
