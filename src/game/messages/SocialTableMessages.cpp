#include "game/messages/SocialTableMessages.h"

#include "sdk/core/RecordCodec.h"

template struct RecordCodec<SocialGameData>;
template struct RecordCodec<CreateSocialTableRequest>;
template struct RecordCodec<CreateSocialTableResponse>;
template struct RecordCodec<JoinSocialTableRequest>;
template struct RecordCodec<JoinSocialTableResponse>;
template struct RecordCodec<JoinVoiceBasicTableRequest>;
template struct RecordCodec<JoinVoiceBasicTableResponse>;
template struct RecordCodec<AnswerVoiceBasicTableJoinRequest>;
template struct RecordCodec<JoinVoiceBasicTableRequestReceiveResponse>;
template struct RecordCodec<TableJoinWaitingRequestPlayer>;
template struct RecordCodec<VoiceBasicTableListJoinRequest>;
template struct RecordCodec<VoiceBasicTableListJoinRequestsResponse>;
template struct RecordCodec<CancelJoinVoiceBasicTableJoinRequest>;
template struct RecordCodec<CancelJoinVoiceBasicTableResponse>;
template struct RecordCodec<ChangeMicrophoneStateRequest>;
template struct RecordCodec<PlayerMicrophoneStateChangedResponse>;
template struct RecordCodec<ChangePlayerMuteStateRequest>;
template struct RecordCodec<FetchMutedPlayerListRequest>;
template struct RecordCodec<PlayerMuteState>;
template struct RecordCodec<FetchMutedPlayerListResponse>;

const Player* JoinSocialTableResponse::TableOwner() const {
    const auto owner = std::ranges::find(Players, QString::number(GameData.OwnerId), &Player::UserId);
    return owner == Players.end() ? nullptr : &*owner;
}
