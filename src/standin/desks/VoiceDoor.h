#pragma once

#include "standin/Desk.h"

// Whoever wants a seat at a voice table asks its owner first.
class VoiceDoor : public Desk {
public:
    using Desk::Desk;

    static std::vector<DeskWord> Words();

    bool Handle(Session& session, const Envelope& request) override;
    void OnLeft(Session& session) override { Forget(session.account->Id); }

private:
    struct Knock {
        int64_t askerId;
        int64_t tableId;
        bool isAccepted = false;
    };

    void Forget(int64_t askerId);
    void OnKnock(Session& session, int64_t tableId);
    Task<void> LetOwnerThink(int64_t askerId, int64_t tableId);
    void Decide(int64_t askerId, int64_t tableId, bool isAccepted);
    void TellOwner(int64_t tableId, bool hasKnocked = false);
    void SitDown(Session& session, const JoinRoomAndTableRequest& request);

    std::vector<Knock> _knocks;
    int _askedOwners = 0; // among the companions
};
