#pragma once

#include "game/connection/GameService.h"
#include "standin/game/GameServer.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

// A client that is logged in and remembers what the server tells it.
class Guest {
public:
    Guest(AccountStore& accounts, GameServer& server, const QString& name)
        : _server(server),
          account(accounts.OfDevice(name)),
          _hash(accounts.BeginSession(account)) {
        Connect();
    }

    void Connect() {
        game.Connect({{"127.0.0.1", _server.Port()}});
        Frame();
        LoginRequest login;
        login.UserId = account.Id;
        login.Hash = _hash;
        Send(login);
        game.OnLoggedIn();
    }

    template <class Request> void Send(const Request& request) {
        game.Send(request);
        Frame();
    }

    // What the server says to this, at once or after a while.
    template <class Answer, class Request> std::optional<Answer> Ask(const Request& request) {
        std::optional<Answer> answer;
        Lifetime lifetime;
        game.On<Answer>(lifetime, [&](const Answer& heard) { answer = heard; });
        Send(request);
        for (int i = 0; i < 300 && !answer; ++i)
            Frame();
        return answer;
    }

    // What the client says of the player at the door of the tournaments.
    TournamentEnterRequest Identity() const {
        TournamentEnterRequest identity;
        identity.Name = account.Name;
        identity.UserId = account.Id;
        identity.Hash = _hash;
        return identity;
    }

    // Remembers the last message of this kind from now on.
    template <class Message> std::shared_ptr<std::optional<Message>> Hear() {
        auto last = std::make_shared<std::optional<Message>>();
        game.On<Message>(lifetime, [last](const Message& heard) { *last = heard; });
        return last;
    }

    GameService game;

private:
    GameServer& _server;

public:
    Account& account;

private:
    QString _hash;

public:
    Lifetime lifetime;
};
