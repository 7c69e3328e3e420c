#pragma once

#include "sdk/core/Event.h"

// What happens to the application, for the services of the SDK. The start-up tells it.
class ApplicationLifecycle {
public:
    Event<> Started;
    Event<double> Updated; // once a frame, with its length in seconds
    Event<bool> Paused;    // true on the way to the background, false on the way back
    Event<> Stopped;
};
