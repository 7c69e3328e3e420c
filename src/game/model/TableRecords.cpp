#include "game/model/TableRecords.h"

#include "sdk/core/RecordCodec.h"

template struct RecordCodec<MaxWinCounts>;
template struct RecordCodec<TournamentInfo>;
template struct RecordCodec<Player>;
template struct RecordCodec<GameData>;
template struct RecordCodec<SeatPlayerInfo>;
template struct RecordCodec<TableStatus>;
