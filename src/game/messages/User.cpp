#include "game/messages/User.h"

#include "sdk/core/RecordCodec.h"

template struct RecordCodec<UserProfileFramePreferences>;
template struct RecordCodec<UserConfig>;
template struct RecordCodec<User>;
