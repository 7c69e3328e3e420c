#pragma once

#include "game/messages/RiskyMessages.h"
#include "standin/Desk.h"

// Risky and Vorid51, which have rooms of their own and are not always open. Players wait there in the lobby until a
// full table is found.
class RiskyDesk : public Desk {
public:
    using Desk::Desk;

    // Rooms that admit everybody. No other mode has a room with such an id, or a client would take one for the other.
    static constexpr int64_t AnyRisky = 102;
    static constexpr int64_t AnyVorid51 = 152;
    static constexpr int64_t Duel = 153; // of Vorid51, for two

    static std::vector<DeskWord> Words();

    bool Handle(Session& session, const Envelope& request) override;
    void OnLogin(Account& account, LoginResponse& answer) override;
    void OnReturn(Session& session, const ServerTable& table) override;
    void OnLeft(Session& session) override { _searches.erase(session.account->Id); }

    bool IsSearching(const Account& account) const { return _searches.contains(account.Id); }

private:
    struct Search {
        int64_t number;
        int64_t roomId;
    };

    bool HasTeams() const { return Said("event", "risky") == "two"; }
    TimeInfo OpenTime(Account& account) const;
    std::vector<RiskyEvent> Times(const TimeInfo& openTime, GameType mode, int32_t firstId) const;
    void Enter(Session& session, GameType mode);
    bool MayPlay(const Session& session, int64_t roomId) const;
    Task<void> FindTable(int64_t accountId, int64_t roomId);
    void SeatAll(int64_t roomId);

    std::map<int64_t, Search> _searches; // by account
    int64_t _lastSearch = 0;
};
