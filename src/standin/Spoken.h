#pragma once

#include "game/foundation/localization/Localization.h"

// What the servers say themselves, in the player's language.
struct Spoken {
    const char* Turkish;
    const char* English;

    QString Text() const { return Localization::CurrentLanguage() == Languages::Turkish ? Turkish : English; }
};
