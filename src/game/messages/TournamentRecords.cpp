#include "game/messages/TournamentRecords.h"

#include "sdk/core/RecordCodec.h"

template struct RecordCodec<TournamentRoomAward>;
template struct RecordCodec<TournamentDetail>;
template struct RecordCodec<TournamentPlayer>;
template struct RecordCodec<RetryFee>;
template struct RecordCodec<TournamentRoomTimeInfo>;
template struct RecordCodec<TournamentRoom>;
template struct RecordCodec<TournamentUser>;
