#include "game/messages/FriendMessages.h"

#include "sdk/core/RecordCodec.h"

template struct RecordCodec<BasicRoomLocationDetail>;
template struct RecordCodec<RiskyRoomLocationDetail>;
template struct RecordCodec<TournamentRoomLocationDetail>;
template struct RecordCodec<WatchAndPlayDetail>;
template struct RecordCodec<UserLocationDetail>;
template struct RecordCodec<FriendTableInfoDetail>;
template struct RecordCodec<Friend>;
template struct RecordCodec<FriendStatus>;
template struct RecordCodec<InvitablePlayersRequest>;
template struct RecordCodec<InvitablePlayersResponse>;
template struct RecordCodec<InvitePlayerRequest>;
template struct RecordCodec<InvitationIncomingResponse>;
template struct RecordCodec<SendGiftRequest>;
template struct RecordCodec<ReceiveGiftResponse>;
template struct RecordCodec<JoinFriendRequest>;
template struct RecordCodec<JoinFriendResponse>;
template struct RecordCodec<FriendLocationUpdateResponse>;
template struct RecordCodec<FriendStatusUpdateResponse>;
template struct RecordCodec<AddFriendRequest>;
template struct RecordCodec<FriendRequestIncomingResponse>;
template struct RecordCodec<RemoveFriendRequest>;
template struct RecordCodec<RemoveFriendResponse>;
template struct RecordCodec<AddFriendResponseRequest>;
template struct RecordCodec<AddFriendResponse>;
template struct RecordCodec<FriendListRequest>;
template struct RecordCodec<FriendListResponse>;
template struct RecordCodec<OnlineFriendCountUpdateResponse>;
template struct RecordCodec<BlockFriendRequest>;
template struct RecordCodec<BlockFriendResponse>;
