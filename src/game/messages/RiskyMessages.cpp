#include "game/messages/RiskyMessages.h"

#include "sdk/core/RecordCodec.h"

template struct RecordCodec<RiskyExitRequest>;
template struct RecordCodec<RiskyExitResponse>;
template struct RecordCodec<RiskyStartBiddingRequest>;
template struct RecordCodec<RiskyStartBiddingResponse>;
template struct RecordCodec<RiskyEnterRequest>;
template struct RecordCodec<RiskyEnterResponse>;
template struct RecordCodec<RiskyPlayNowRequest>;
template struct RecordCodec<RiskyPlayNowResponse>;
template struct RecordCodec<RiskyCancelPlayNowRequest>;
template struct RecordCodec<RiskyPlayNowCancelResponse>;
template struct RecordCodec<Vorid51EnterRequest>;
template struct RecordCodec<Vorid51EnterResponse>;
template struct RecordCodec<RiskyMultiplierUpdateResponse>;
