#pragma once

#include "standin/Desk.h"

// At a voice table a player asks the owner for a seat first.
class VoiceDoor : public Desk {
public:
    explicit VoiceDoor(GameServer& server);

    static std::vector<DeskWord> Words();

    bool Handle(Session& session, const Envelope& request) override;
    void OnLeft(Session& session) override { Forget(session.account->Id); }

private:
    struct Knock {
        int64_t askerId;
        int64_t tableId;
        bool isAccepted = false;
        std::chrono::milliseconds time = FrameClock::Instance().Now();
    };

    void Forget(int64_t askerId);
    void OnKnock(Session& session, int64_t tableId);
    Task<void> LetOwnerThink(int64_t askerId, int64_t tableId);
    void LetCompanionsKnock();
    void Decide(int64_t askerId, int64_t tableId, bool isAccepted);
    void TellOwner(int64_t tableId, bool hasKnocked = false);
    void SitDown(Session& session, const JoinRoomAndTableRequest& request);

    std::vector<Knock> _knocks;
    std::map<int64_t, std::chrono::milliseconds> _lastVisits; // of companions, by table: when they ended
    size_t _nextCompanion = 0;
    int _askedOwners = 0; // among the companions
    Timer _visits;
};
