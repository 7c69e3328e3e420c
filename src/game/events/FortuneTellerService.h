#pragma once

#include "game/player/LoginEvents.h"

class WebService;

// The fortune teller's game, which the web service runs: it is sent what the player decides and tells how things stand.
class FortuneTellerService {
public:
    FortuneTellerService(LoginEvents& login, WebService& web);

    Lifetime lifetime;
};
