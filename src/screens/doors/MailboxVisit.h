#pragma once

#include "sdk/core/NamedEnum.h"

#include <optional>

NAMED_ENUM(EMailboxSection, Inbox, GameInvite)

// From where a conversation is opened, for reports.
NAMED_ENUM(EMailboxDirectory, Main, FriendsPanel, MessageBox, GameInviteNotification)

// The player's letters, and invitations to tables.
struct MailboxVisit {
    using Result = void;

    std::optional<EMailboxSection> Section; // without one, where more is new
    QString Friend;                         // he writes to him, and goes straight back from there
    QString From = "message_panel";         // for reports
};
