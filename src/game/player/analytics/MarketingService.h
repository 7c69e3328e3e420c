#pragma once

#include "game/player/LoginEvents.h"

class CurrentUser;
class Prefs;
class WebService;

// Tells the outside services for attribution and product analytics how far a player has come, and has the link by
// which he invites others.
class MarketingService {
public:
    MarketingService(LoginEvents& login, WebService& web, const CurrentUser& user, Prefs& prefs);

    Lifetime lifetime;
};
