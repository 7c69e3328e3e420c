#pragma once

#include "sdk/core/NamedEnum.h"

// Two wheels turn by the same rules: the one of the menu, whose prizes count for a league, and the fortune teller's.
NAMED_ENUM(SpinWheelKind, League, FortuneTeller)

// From where the player comes, as reports name it.
NAMED_ENUM(ESpinWheelDirectory, Lobby, AutoOpen, TutorialPopup, DeepLink, Store, FortuneTellerLobby)
