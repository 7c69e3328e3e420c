#include "game/messages/TurnMessages.h"

#include "sdk/core/RecordCodec.h"

template struct RecordCodec<Line>;
template struct RecordCodec<ThrowTileRequest>;
template struct RecordCodec<ThrowTileResponse>;
template struct RecordCodec<DrawTileRequest>;
template struct RecordCodec<DrawTileResponse>;
template struct RecordCodec<StartedOpeningRequest>;
template struct RecordCodec<StartedOpeningResponse>;
template struct RecordCodec<OpenSetRequest>;
template struct RecordCodec<OpenSetResponse>;
template struct RecordCodec<JoinTileRequest>;
template struct RecordCodec<JoinTileResponse>;
template struct RecordCodec<PlayerPenaltyRequest>;
template struct RecordCodec<PlayerPenaltyResponse>;
template struct RecordCodec<SplitTileSetRequest>;
template struct RecordCodec<SplitTileSetResponse>;
template struct RecordCodec<TurnTimeRequest>;
template struct RecordCodec<TurnTimeResponse>;
template struct RecordCodec<TurnTimeOutRequest>;
template struct RecordCodec<TurnTimeOutResponse>;
