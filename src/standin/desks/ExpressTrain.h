#pragma once

#include "game/messages/ExpressMessages.h"
#include "sdk/core/Timer.h"
#include "standin/Desk.h"

// The express event. People stake chips, a train leaves, and the stakes grow until it stops. A player who gets off
// before takes what the stake has come to. The train runs only while a player is there.
class ExpressTrain : public Desk {
public:
    explicit ExpressTrain(GameServer& server);

    static std::vector<DeskWord> Words();

    bool Handle(Session& session, const Envelope& request) override;
    void OnLogin(Account& account, LoginResponse& answer) override;
    void OnCame(Session& session) override; // a player with a stake comes back
    void OnLeft(Session& session) override { Leave(session); }

private:
    void Close(); // for good: everybody gets off
    void Leave(Session& session);
    bool HasStakeOf(const Account& account) const;
    template <class Message> void TellAll(const Message& message);
    template <class Response> Response Describe(const Session& session) const;
    void Enter(Session& session);
    void OnStake(Session& session, int64_t stake);
    void OnWithdrawal(Session& session, float shownMultiplier);
    ExpressEventPlayerData* FindPlayer(const QString& userId);
    void GetOff(ExpressEventPlayerData& player, float multiplier);

    void TakeStakes();
    void FillPlatform();
    void StakeNext();
    void AddStake(const QString& userId, const QString& name, int64_t stake);
    float WayOfAJourney();
    void Begin(ExpressTrainState state, std::chrono::milliseconds length, std::function<void()> end);
    void OpenBetting();
    void Depart();
    void Travel();
    void Arrive();
    int32_t RestSeconds() const;

    std::vector<Session*> _present;
    std::vector<ExpressEventPlayerData> _players;
    std::vector<ExpressEventUserSpectatorData> _companions; // who are there, with a stake or without
    std::vector<size_t> _companionsTurns;                   // of those who are still to stake, the next one last
    std::map<QString, float> _companionsExits;
    std::vector<float> _history; // the newest first
    ExpressTrainState _state = ExpressTrainState::Closed;
    int64_t _gameId = 0;
    float _multiplier = 1;
    float _end = 1;
    std::chrono::milliseconds _phaseEnd{};
    Timer _next;
    Timer _nextStake;
    bool _isClosed = false;
    Timer _closing;
};
