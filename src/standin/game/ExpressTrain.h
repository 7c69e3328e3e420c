#pragma once

#include "game/messages/ExpressMessages.h"
#include "sdk/core/Timer.h"
#include "standin/game/Session.h"

#include <random>

class GameServer;

// The express event. People stake chips, a train leaves, and the stakes grow until it stops. Who gets off before takes
// what his stake has come to. It runs only while somebody is there.
class ExpressTrain {
public:
    ExpressTrain(GameServer& server, AccountStore& accounts, std::mt19937& random)
        : _server(server),
          _accounts(accounts),
          _random(random) {}

    bool Handle(Session& session, const Envelope& request); // false if the request is about something else
    void Leave(Session& session);
    bool HasStakeOf(const Account& account) const;
    void Resume(Session& session); // who has a stake comes back

private:
    template <class Message> void TellAll(const Message& message);
    template <class Response> Response Describe() const;
    void Enter(Session& session);
    void OnStake(Session& session, int64_t stake);
    void OnWithdrawal(Session& session, float shownMultiplier);
    ExpressEventPlayerData* FindPlayer(const QString& userId);
    void GetOff(ExpressEventPlayerData& player, float multiplier);

    void Begin(ExpressTrainState state, std::chrono::milliseconds length, std::function<void()> end);
    void OpenBetting();
    void Depart();
    void Travel();
    void Arrive();
    int32_t RestSeconds() const;

    GameServer& _server;
    AccountStore& _accounts;
    std::mt19937& _random;
    std::vector<Session*> _present;
    std::vector<ExpressEventPlayerData> _players;
    std::map<QString, float> _companionsExits;
    std::vector<float> _history; // the newest first
    ExpressTrainState _state = ExpressTrainState::Closed;
    int64_t _gameId = 0;
    float _multiplier = 1;
    float _end = 1;
    std::chrono::milliseconds _phaseEnd{};
    Timer _next;

public:
    Lifetime lifetime;
};
