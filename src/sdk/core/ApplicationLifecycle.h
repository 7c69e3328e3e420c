#pragma once

#include "sdk/core/Event.h"

// What happens to the application, for the services of the SDK. The start-up tells it; each frame is told by the clock.
class ApplicationLifecycle {
public:
    Event<> Started;    // all services are there
    Event<bool> Paused; // true on the way to the background, false on the way back
    Event<> Stopped;
};
