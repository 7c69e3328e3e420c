#include "game/messages/ServiceMessages.h"

#include "sdk/core/RecordCodec.h"

template struct RecordCodec<PingRequest>;
template struct RecordCodec<PingResponse>;
template struct RecordCodec<GameNotificationResponse>;
