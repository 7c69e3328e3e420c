#pragma once

#include "game/messages/TableRecords.h"

// A conversation. Times are ages in seconds.
struct InboxMessage {
    int64_t UserId = 0;
    QString LastMessage;
    int64_t LastMessageSenderId = 0;
    int64_t LastMessageTime = 0;
    bool IsUnread = false;
    bool IsExpired = false;

    FIELDS(UserId, LastMessage, LastMessageSenderId, LastMessageTime, IsUnread, IsExpired)
};

struct InboxConversationMessage {
    int64_t UserId = 0; // of the sender
    QString LastMessage;
    int64_t LastMessageTime = 0;
    QString MessageId;

    FIELDS(UserId, LastMessage, LastMessageTime, MessageId)
};

struct GameInvite {
    bool InviteUnread = false;
    int64_t InviteTime = 0;
    int64_t InvitorUserId = 0;
    QString InvitorName;
    int32_t JoinStatus = 0;
    int64_t RoomId = 0;
    int64_t TableId = 0;
    int32_t Type = 0; // 1 with a password
    std::optional<::TableStatus> TableStatus;

    FIELDS(InviteUnread, InviteTime, InvitorUserId, InvitorName, JoinStatus, RoomId, TableId, Type, TableStatus)
};

struct MailboxInboxConversationSendMessageRequest {
    static constexpr int32_t Code = 8010;
    static constexpr bool IsPrivate = true;

    int64_t UserId = 0;
    QString Message;

    FIELDS(UserId, Message)
};

struct MailboxInboxConversationSendMessageResponse : GameResponse {
    static constexpr int32_t Code = 8010;

    FIELDS_AFTER(GameResponse)
};

// A private message has come.
struct MailboxInboxReceiveMessageResponse : GameResponse {
    static constexpr int32_t Code = 8011;
    static constexpr bool IsPrivate = true;

    int64_t UserId = 0;
    QString LastMessage;
    int64_t LastMessageTime = 0;
    QString MessageId;

    FIELDS_AFTER(GameResponse, UserId, LastMessage, LastMessageTime, MessageId)
};

struct MailboxInboxConversationMessagesListRequest {
    static constexpr int32_t Code = 8013;

    int64_t UserId = 0;

    FIELDS(UserId)
};

struct MailboxInboxConversationMessagesListResponse : GameResponse {
    static constexpr int32_t Code = 8013;
    static constexpr bool IsPrivate = true;

    std::vector<InboxConversationMessage> Messages;

    FIELDS_AFTER(GameResponse, Messages)
};

struct MailboxInboxMessagesListRequest {
    static constexpr int32_t Code = 8014;

    FIELDS()
};

struct MailboxInboxMessagesListResponse : GameResponse {
    static constexpr int32_t Code = 8014;
    static constexpr bool IsPrivate = true;

    std::vector<InboxMessage> Messages;
    bool IsNotificationsEnabled = false;

    FIELDS_AFTER(GameResponse, Messages, IsNotificationsEnabled)
};

struct MailboxInboxConversationMessageReadRequest {
    static constexpr int32_t Code = 8015;

    int64_t UserId = 0;

    FIELDS(UserId)
};

struct MailboxInboxConversationMessageReadResponse : GameResponse {
    static constexpr int32_t Code = 8015;

    FIELDS_AFTER(GameResponse)
};

struct MailboxInboxDeleteMessageRequest {
    static constexpr int32_t Code = 8016;

    int64_t UserId = 0;

    FIELDS(UserId)
};

struct MailboxInboxDeleteMessageResponse : GameResponse {
    static constexpr int32_t Code = 8016;

    FIELDS_AFTER(GameResponse)
};

struct MailboxInboxNotificationsRequest {
    static constexpr int32_t Code = 8017;

    bool isOn = false;

    FIELDS(isOn)
};

struct MailboxInboxNotificationsResponse : GameResponse {
    static constexpr int32_t Code = 8017;

    FIELDS_AFTER(GameResponse)
};

struct MailboxUnreadMessageCountUpdatedResponse : GameResponse {
    static constexpr int32_t Code = 8025;

    int32_t TotalMessageCount = 0;
    int32_t InboxUnreadMessageCount = 0;
    int32_t GameInviteUnreadMessageCount = 0;

    FIELDS_AFTER(GameResponse, TotalMessageCount, InboxUnreadMessageCount, GameInviteUnreadMessageCount)
};

struct MailboxGameInviteListRequest {
    static constexpr int32_t Code = 8026;

    FIELDS()
};

struct MailboxGameInviteListResponse : GameResponse {
    static constexpr int32_t Code = 8026;

    std::vector<GameInvite> TableInvites;
    bool IsNotificationsEnabled = false;
    int32_t RefreshDuration = 0; // seconds

    FIELDS_AFTER(GameResponse, TableInvites, IsNotificationsEnabled, RefreshDuration)
};

// No answer.
struct MailboxInboxDeleteTableInviteRequest {
    static constexpr int32_t Code = 8027;

    int64_t InvitorUserId = 0;
    int64_t TableId = 0;

    FIELDS(InvitorUserId, TableId)
};

struct MailboxGameInviteNotificationsRequest {
    static constexpr int32_t Code = 8028;

    bool isOn = false;

    FIELDS(isOn)
};

struct MailboxGameInviteNotificationsResponse : GameResponse {
    static constexpr int32_t Code = 8028;

    FIELDS_AFTER(GameResponse)
};
