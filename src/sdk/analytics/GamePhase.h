#pragma once

#include "sdk/core/NamedEnum.h"

// What the player sees while something is measured. The names go to the maker's services.
NAMED_ENUM(GamePhase, InGame, InMainMenu, InLevelSelection, InLoading, InDialog, InCoreLoop, InAppStartLoading,
           InAppResumeLoading, InStoreDialog, InChatDialog, InTradeDialog, InLeagueDialog, InLeaderboardDialog,
           InMatchmakingDialog, InEndOfGameDialog, InPvPLoop)
