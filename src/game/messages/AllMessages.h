#pragma once

#include "game/messages/ExpressMessages.h"
#include "game/messages/FriendMessages.h"
#include "game/messages/LobbyMessages.h"
#include "game/messages/MailboxMessages.h"
#include "game/messages/RiskyMessages.h"
#include "game/messages/ServiceMessages.h"
#include "game/messages/SocialTableMessages.h"
#include "game/messages/TableMessages.h"
#include "game/messages/TournamentMessages.h"

template <class... Messages> struct MessageList {};

using AllRequests = MessageList<
    LoginRequest, JoinRoomRequest, LeaveRoomRequest, RoomTablesUpdateRequest, ChangeTableFilterRequest,
    RiskyExitRequest, ChatMessageRequest, LobbyUpdateRequest, PlayNowRequest, WatchAndPlayRequest,
    PlayersInRoomsRequest, FetchUserInfoRequest, UserSettingsRequest, ChangeProfileFrameRequest, AutoFeedbackRequest,
    PingRequest, CreateTableRequest, JoinTableRequest, LeaveTableRequest, InvitablePlayersRequest, InvitePlayerRequest,
    SendGiftRequest, JoinFriendRequest, FetchTableInfoListRequest, JoinRoomAndTableRequest,
    JoinBasicTableAsSpectatorRequest, RiskyStartBiddingRequest, JoinVoiceBasicTableRequest,
    AnswerVoiceBasicTableJoinRequest, VoiceBasicTableListJoinRequest, CancelJoinVoiceBasicTableJoinRequest,
    ChangeMicrophoneStateRequest, ChangePlayerMuteStateRequest, FetchMutedPlayerListRequest, AddFriendRequest,
    RemoveFriendRequest, AddFriendResponseRequest, FriendListRequest, BlockFriendRequest, ChangeProfileNameRequest,
    ChangeProfileAvatarRequest, ThrowTileRequest, DrawTileRequest, StartedOpeningRequest, OpenSetRequest,
    JoinTileRequest, PlayerPenaltyRequest, SplitTileSetRequest, TournamentBidRequest, TurnTimeRequest,
    TurnTimeOutRequest, RiskyEnterRequest, RiskyPlayNowRequest, RiskyCancelPlayNowRequest, Vorid51EnterRequest,
    ExpressEventJoinRoomRequest, ExpressEventLeaveRoomRequest, ExpressEventPlaceBetRequest, ExpressEventWithdrawRequest,
    ExpressEventSnapshotRequest, TournamentEnterRequest, TournamentJoinRoomRequest, TournamentExitRequest,
    TournamentEmojiRequest, TournamentClaimRequest, TournamentJoinTableRequest, TournamentUnlockEmojiRequest,
    TournamentRetryRequest, TournamentRetryPassedRequest, TournamentCheatWinnerRequest, TournamentFillTableRequest,
    TournamentResetRequest, TournamentFetchUserInfoRequest, ClaimTimeBonusRequest, AdminChangeUserStatusRequest,
    AdminGetUserHandRequest, AdminSendUserHandRequest, FillUserRequest, CreateSocialTableRequest,
    JoinSocialTableRequest, MailboxInboxConversationSendMessageRequest, MailboxInboxConversationMessagesListRequest,
    MailboxInboxMessagesListRequest, MailboxInboxConversationMessageReadRequest, MailboxInboxDeleteMessageRequest,
    MailboxInboxNotificationsRequest, MailboxGameInviteListRequest, MailboxInboxDeleteTableInviteRequest,
    MailboxGameInviteNotificationsRequest, AcceptLegalRequest>;

// The client hears no other message: whoever listens to one that is missing here does not link.
using AllResponses = MessageList<
    LoginResponse, JoinRoomResponse, LeaveRoomResponse, RoomTablesUpdateResponse, RiskyExitResponse,
    ChatMessageResponse, LobbyUpdateResponse, UserInfoUpdateResponse, PlayNowResponse, WatchAndPlayResponse,
    PlayersInRoomResponse, RoomInfoUpdateResponse, FetchUserInfoResponse, ChangeProfileFrameResponse,
    ProfileFrameEarnedResponse, PlayerProfileFrameChangedResponse, GameNotificationResponse, BanResponse,
    MobileMessageResponse, AutoFeedbackResponse, PingResponse, JoinTableResponse, LeaveTableResponse,
    InvitablePlayersResponse, InvitationIncomingResponse, PlayerLeftTableResponse, PlayerJoinTableResponse,
    ReceiveGiftResponse, JoinFriendResponse, FetchTableInfoListResponse, JoinBasicTableAsSpectatorResponse,
    RiskyStartBiddingResponse, JoinVoiceBasicTableResponse, JoinVoiceBasicTableRequestReceiveResponse,
    VoiceBasicTableListJoinRequestsResponse, CancelJoinVoiceBasicTableResponse, PlayerMicrophoneStateChangedResponse,
    FetchMutedPlayerListResponse, FriendLocationUpdateResponse, FriendStatusUpdateResponse,
    FriendRequestIncomingResponse, RemoveFriendResponse, AddFriendResponse, FriendListResponse,
    OnlineFriendCountUpdateResponse, BlockFriendResponse, ChangeProfileNameResponse, ChangeProfileAvatarResponse,
    GameStartResponse, ThrowTileResponse, DrawTileResponse, StartedOpeningResponse, OpenSetResponse, JoinTileResponse,
    PlayerPenaltyResponse, RoundOverResponse, GameResultResponse, SplitTileSetResponse, TurnTimeResponse,
    TurnTimeOutResponse, AiJoinTableResponse, RiskyEnterResponse, RiskyPlayNowResponse, RiskyPlayNowCancelResponse,
    Vorid51EnterResponse, RiskyMultiplierUpdateResponse, ExpressEventJoinRoomResponse, ExpressEventLeaveRoomResponse,
    ExpressEventParticipantJoinedResponse, ExpressEventParticipantLeftResponse, ExpressEventGameStartResponse,
    ExpressEventChangeMultiplierResponse, ExpressEventGameOverResponse, ExpressEventPlaceBetResponse,
    ExpressEventWithdrawResponse, ExpressEventStartBettingResponse, ExpressEventSnapshotResponse,
    TournamentEnterResponse, TournamentJoinRoomResponse, TournamentExitResponse, TournamentEmojiResponse,
    TournamentClaimResponse, TournamentJoinTableResponse, TournamentRetryResponse, TournamentResetResponse,
    TournamentFetchUserInfoResponse, TournamentPlayerJoinTable, TournamentGameResultResponse,
    TournamentUserInfoUpdateResponse, TournamentGameStartResponse, ClaimTimeBonusResponse,
    TournamentMaintenanceResponse, AdminGetUserHandResponse, AdminSendUserHandResponse, CompletedAchievementResponse,
    CreateSocialTableResponse, JoinSocialTableResponse, MailboxInboxConversationSendMessageResponse,
    MailboxInboxReceiveMessageResponse, MailboxInboxConversationMessagesListResponse, MailboxInboxMessagesListResponse,
    MailboxInboxConversationMessageReadResponse, MailboxInboxDeleteMessageResponse, MailboxInboxNotificationsResponse,
    MailboxUnreadMessageCountUpdatedResponse, MailboxGameInviteListResponse, MailboxGameInviteNotificationsResponse,
    AcceptLegalResponse>;
