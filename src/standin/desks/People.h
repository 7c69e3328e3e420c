#pragma once

#include "game/messages/FriendMessages.h"
#include "game/messages/MailboxMessages.h"
#include "standin/Desk.h"

#include <set>

// Profiles, friends, mail and invitations. The companions answer like anybody else, after a while.
class People : public Desk {
public:
    using Desk::Desk;

    bool Handle(Session& session, const Envelope& request) override;
    void OnCame(Session& session) override;
    void OnLeft(Session& session) override { TellFriends(*session.account, false); }

private:
    void TellFriends(const Account& account, bool isOnline);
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

    std::set<std::pair<int64_t, int64_t>> _asked; // who for whose friendship
    int64_t _lastLetter = 0;
};
