#pragma once

#include "sdk/core/NamedEnum.h"

#include <optional>

NAMED_ENUM(EMailboxSection, Inbox, GameInvite)

// Where a conversation was opened, for reports.
NAMED_ENUM(EMailboxDirectory, Main, FriendsPanel, MessageBox, GameInviteNotification)

// The player's letters, and invitations to tables.
struct MailboxVisit {
    using Result = void;

    std::optional<EMailboxSection> Section; // without a section, the one with more news
    QString Friend;                         // id of the friend to write to; the way back skips the mailbox
    QString From = "message_panel";         // for reports
};
