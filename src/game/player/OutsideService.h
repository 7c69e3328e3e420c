#pragma once

#include "sdk/core/FrameClock.h"

// How long the game waits for a service of others, such as a social network. It may never answer.
struct OutsideService {
    static constexpr auto LongestAnswer = 10s;
    static constexpr auto LongestSignIn = 5min; // the player may have to look for a password
};
