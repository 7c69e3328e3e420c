#include "game/messages/MessageCodes.h"

#include "game/messages/ExpressMessages.h"
#include "game/messages/FriendMessages.h"
#include "game/messages/LobbyMessages.h"
#include "game/messages/MailboxMessages.h"
#include "game/messages/RiskyMessages.h"
#include "game/messages/ServiceMessages.h"
#include "game/messages/SocialTableMessages.h"
#include "game/messages/TableMessages.h"
#include "game/messages/TournamentMessages.h"
#include "sdk/core/util/TypeName.h"

template <class Message> [[gnu::used]] int32_t Listed<Message>::Code() { return Message::Code; }

namespace {

template <class Message> std::shared_ptr<const void> ReadAs(const QByteArray& record) {
    auto message = RecordCodec<Message>::Unpack(record);
    return message ? std::make_shared<const Message>(std::move(*message)) : nullptr;
}

template <class Message> QByteArray TextOf(const void* message) {
    constexpr std::string_view name = TypeName<Message>();
    return QByteArray(name.data(), name.size()) + ' '
           + RecordCodec<Message>::Text(*static_cast<const Message*>(message));
}

template <class... Messages> consteval auto InOrder() {
    std::array all{MessageKind{Messages::Code, TypeName<Messages>(), &ReadAs<Messages>, &TextOf<Messages>}...};
    std::ranges::sort(all, {}, &MessageKind::Code);
    return all;
}

template <class... Messages> constexpr std::array kinds = InOrder<Messages...>();

template <class... Messages>
constexpr std::array heard = [] {
    static_cast<void>(std::array{&Listed<Messages>::Code...}); // which defines them
    return InOrder<Messages...>();
}();

constexpr bool IsEachCodeAlone(std::span<const MessageKind> all) {
    return std::ranges::adjacent_find(all, {}, &MessageKind::Code) == all.end();
}

constexpr auto& requests = kinds<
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
static_assert(IsEachCodeAlone(requests));

constexpr auto& responses = heard<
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
static_assert(IsEachCodeAlone(responses));

const MessageKind* Find(std::span<const MessageKind> all, int32_t code) {
    const auto kind = std::ranges::lower_bound(all, code, {}, &MessageKind::Code);
    return kind != all.end() && kind->Code == code ? &*kind : nullptr;
}

} // namespace

std::span<const MessageKind> MessageKind::Requests() { return requests; }
std::span<const MessageKind> MessageKind::Responses() { return responses; }
const MessageKind* MessageKind::Response(int32_t code) { return Find(responses, code); }

QByteArray MessageKind::RequestText(const Envelope& request) {
    if (request.Code == Envelope::CompositeCode) {
        QByteArray text = "CompositeRequest";
        for (const Envelope& inner : request.Inner())
            text += ' ' + RequestText(inner);
        return text;
    }
    const MessageKind* kind = Find(requests, request.Code);
    const auto message = kind ? kind->Read(request.Record) : nullptr;
    return message ? kind->Text(message.get()) : "unknown " + QByteArray::number(request.Code);
}
