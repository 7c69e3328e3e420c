#pragma once

#include "screens/mail/InboxConversation.h"

// The player's conversations, the newest first, and the one that is open.
class Inbox {
public:
    Inbox(Client& client, Controller& screen, MailboxView& view);

    Task<bool> Load(); // false if the list could not be loaded
    void Leave();      // the player opens the other tab or closes the mailbox

    void WriteTo(const QString& friendId);
    int64_t PartnerId() const { return _talk.PartnerId(); }
    void CloseTalk();
    void Show();

    // Unread conversations, without the one that the player is reading, which the server learns later. Empty until the
    // list is there.
    const std::optional<int32_t>& Unread() const { return _unread; }
    Event<> shown;

private:
    void Take(const MailboxInboxMessagesListResponse& answer);
    void OnReceived(const MailboxInboxReceiveMessageResponse& letter);
    void OnSent(const QString& words);
    void OnPackageBought();
    void RequestList();
    void OpenTalk(InboxMessageCellModel partner, EMailboxDirectory from);
    void DeleteTalk();
    bool IsReadable(int64_t userId) const;
    ConversationRow RowOf(const InboxMessageCellModel& conversation) const;

    Client& _client;
    MailboxView& _view;
    InboxConversation _talk;
    std::vector<InboxMessageCellModel> _conversations;
    bool _isOpen = false;
    bool _isListed = false;
    std::optional<int32_t> _unread;
    Timer _ages;

public:
    Lifetime lifetime;
};
