#pragma once

#include "game/player/LoginEvents.h"

class Prefs;
class WebService;

// The wheel that pays chips: its track of steps, free or for tickets, and what it has paid during this visit.
class SpinWheelManager {
public:
    SpinWheelManager(LoginEvents& login, WebService& web, Prefs& prefs);

    Lifetime lifetime;
};
