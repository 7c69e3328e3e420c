#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "game/messages/MailboxMessages.h"
#include "game/social/SocialModels.h"
#include "screens/mail/MailboxView.h"

#include <set>

// Invitations to tables, kept fresh while they are in sight.
class GameInvites {
public:
    GameInvites(Client& client, MailboxView& view, std::chrono::seconds& interval);

    Task<bool> Load(); // false if the first list has not come
    void Leave();
    void Show();

private:
    void Follow();
    void Take(const MailboxGameInviteListResponse& answer);
    void Join(const QString& id);
    void Delete(const QString& id);
    const GameInviteCellModel* Find(const QString& id) const;

    Client& _client;
    MailboxView& _view;
    std::chrono::seconds& _interval; // from the server's last answer; also used at the next opening
    std::vector<GameInviteCellModel> _invitations;
    std::set<std::pair<int64_t, int64_t>> _joinable; // invitations that were joinable when they were shown first
    bool _isOpen = false;
    Timer _next;

public:
    Lifetime lifetime;
};
