#pragma once

#include "sdk/core/NamedEnum.h"

NAMED_ENUM(StoreOrigin, Hud, Game, NotEnough, CreateSocialTable, CreateVoiceBasicTable)
NAMED_ENUM(StoreSection, Chips, Tickets, SocialPackage)

// Where the player buys, from anywhere.
struct StoreVisit {
    using Result = void;

    StoreOrigin From = StoreOrigin::Hud;
    StoreSection Section = StoreSection::Chips;
};
