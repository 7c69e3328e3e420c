#include "game/messages/LobbyMessages.h"

#include "sdk/core/RecordCodec.h"

template struct RecordCodec<JoinRoomRequest>;
template struct RecordCodec<JoinRoomResponse>;
template struct RecordCodec<LeaveRoomRequest>;
template struct RecordCodec<LeaveRoomResponse>;
template struct RecordCodec<RoomTablesUpdateRequest>;
template struct RecordCodec<RoomTablesUpdateResponse>;
template struct RecordCodec<ChangeTableFilterRequest>;
template struct RecordCodec<LobbyUpdateRequest>;
template struct RecordCodec<RoomStatus>;
template struct RecordCodec<MenuItemStatus>;
template struct RecordCodec<LobbyUpdateResponse>;
template struct RecordCodec<PlayNowRequest>;
template struct RecordCodec<PlayNowResponse>;
template struct RecordCodec<PlayersInRoomsRequest>;
template struct RecordCodec<UserMeta>;
template struct RecordCodec<PlayersInRoomResponse>;
template struct RecordCodec<RoomInfoUpdateResponse>;
template struct RecordCodec<FetchTableInfoListRequest>;
template struct RecordCodec<FetchTableInfoListResponse>;
template struct RecordCodec<FillUserRequest>;
