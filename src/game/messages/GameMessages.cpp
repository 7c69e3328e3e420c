#include "game/messages/GameMessages.h"

#include "sdk/core/RecordCodec.h"

template struct RecordCodec<PlayerScore>;
template struct RecordCodec<GameStartBid>;
template struct RecordCodec<GameStart>;
template struct RecordCodec<GameStartResponse>;
template struct RecordCodec<RoundOverResponse>;
template struct RecordCodec<GameResultPlayer>;
template struct RecordCodec<GameResultResponse>;
template struct RecordCodec<AiJoinTableResponse>;
