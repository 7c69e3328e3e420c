#pragma once

#include "screens/doors/ExpressDoor.h"
#include "sdk/core/Task.h"

// The way to the fortune teller's room, which is entered like a lobby, not above another screen. Her module fills it.
class FortuneDoor : public Single<FortuneDoor> {
public:
    std::function<Task<void>(EEventDirectory from)> Enter;
};
