#pragma once

#include "sdk/core/NamedEnum.h"
#include "sdk/core/Single.h"
#include "sdk/core/Task.h"

#include <array>
#include <functional>

// How the player comes to an event.
NAMED_ENUM(EEventDirectory, Lobby, AutoOpen, TutorialPopup, DeepLink, Store)

inline const char* ReportedName(EEventDirectory from) {
    constexpr std::array names{"lobby", "auto_open", "tutorial_popup", "deeplink", "store"};
    return names.at(static_cast<size_t>(from));
}

// The way to the train. It is entered like a lobby, not above another screen. The train's module fills the functions.
class ExpressDoor : public Single<ExpressDoor> {
public:
    std::function<void(EEventDirectory from)> board;
    std::function<Task<bool>()> comeBack; // for a login that finds the player on the train; runs behind the curtain
};
