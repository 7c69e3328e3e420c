#pragma once

#include "game/messages/FriendMessages.h"
#include "game/messages/MailboxMessages.h"
#include "standin/game/Session.h"

#include <set>

class GameServer;

// Profiles, friends, mail and invitations. The companions answer like anybody else, after a while.
class People {
public:
    People(GameServer& server, AccountStore& accounts) : _server(server), _accounts(accounts) {}

    void Greet(Session& session); // who has just logged in
    void TellFriends(const Account& account, bool isOnline);
    bool Handle(Session& session, const Envelope& request); // false if the request is about something else

private:
    void OnTimeBonusClaimed(Session& session);
    bool HandleProfile(Session& session, const Envelope& request);
    bool HandleFriends(Session& session, const Envelope& request);
    bool HandleMail(Session& session, const Envelope& request);
    bool HandleInvitations(Session& session, const Envelope& request);

    template <class Message> void Tell(const Account& account, const Message& message); // if he is there
    bool IsOnline(const Account& account) const;
    Friend ToFriend(const Account& account) const;
    std::vector<GameInvite> InvitationsOf(const Session& session) const;
    int32_t CountOnlineFriends(const Account& account) const;

    Task<void> AcceptLater(int64_t companion, int64_t asker);
    void Befriend(Account& asker, Account& other);
    void Deliver(Account& sender, Account& receiver, const QString& text);
    Task<void> WriteBackLater(int64_t companion, int64_t receiver);
    void TellUnread(const Account& account);

    GameServer& _server;
    AccountStore& _accounts;
    std::set<std::pair<int64_t, int64_t>> _asked; // who for whose friendship
    int64_t _lastLetter = 0;

public:
    Lifetime lifetime;
};
