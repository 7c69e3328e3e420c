#include "game/messages/ExpressMessages.h"

#include "sdk/core/RecordCodec.h"

template struct RecordCodec<ExpressEventUserSpectatorData>;
template struct RecordCodec<ExpressEventUserBetData>;
template struct RecordCodec<ExpressEventPlayerData>;
template struct RecordCodec<ExpressGameData>;
template struct RecordCodec<ExpressEventJoinRoomRequest>;
template struct RecordCodec<ExpressEventJoinRoomResponse>;
template struct RecordCodec<ExpressEventLeaveRoomRequest>;
template struct RecordCodec<ExpressEventLeaveRoomResponse>;
template struct RecordCodec<ExpressEventParticipantJoinedResponse>;
template struct RecordCodec<ExpressEventParticipantLeftResponse>;
template struct RecordCodec<ExpressEventGameStartResponse>;
template struct RecordCodec<ExpressEventChangeMultiplierResponse>;
template struct RecordCodec<ExpressEventGameOverResponse>;
template struct RecordCodec<ExpressEventPlaceBetRequest>;
template struct RecordCodec<ExpressEventPlaceBetResponse>;
template struct RecordCodec<ExpressEventWithdrawRequest>;
template struct RecordCodec<ExpressEventWithdrawResponse>;
template struct RecordCodec<ExpressEventStartBettingResponse>;
template struct RecordCodec<ExpressEventSnapshotRequest>;
template struct RecordCodec<ExpressEventSnapshotResponse>;
