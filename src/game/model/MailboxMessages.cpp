#include "game/model/MailboxMessages.h"

#include "sdk/core/RecordCodec.h"

template struct RecordCodec<InboxMessage>;
template struct RecordCodec<InboxConversationMessage>;
template struct RecordCodec<GameInvite>;
template struct RecordCodec<MailboxInboxConversationSendMessageRequest>;
template struct RecordCodec<MailboxInboxConversationSendMessageResponse>;
template struct RecordCodec<MailboxInboxReceiveMessageResponse>;
template struct RecordCodec<MailboxInboxConversationMessagesListRequest>;
template struct RecordCodec<MailboxInboxConversationMessagesListResponse>;
template struct RecordCodec<MailboxInboxMessagesListRequest>;
template struct RecordCodec<MailboxInboxMessagesListResponse>;
template struct RecordCodec<MailboxInboxConversationMessageReadRequest>;
template struct RecordCodec<MailboxInboxConversationMessageReadResponse>;
template struct RecordCodec<MailboxInboxDeleteMessageRequest>;
template struct RecordCodec<MailboxInboxDeleteMessageResponse>;
template struct RecordCodec<MailboxInboxNotificationsRequest>;
template struct RecordCodec<MailboxInboxNotificationsResponse>;
template struct RecordCodec<MailboxUnreadMessageCountUpdatedResponse>;
template struct RecordCodec<MailboxGameInviteListRequest>;
template struct RecordCodec<MailboxGameInviteListResponse>;
template struct RecordCodec<MailboxInboxDeleteTableInviteRequest>;
template struct RecordCodec<MailboxGameInviteNotificationsRequest>;
template struct RecordCodec<MailboxGameInviteNotificationsResponse>;
