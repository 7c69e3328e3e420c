#pragma once

#include "engine/review/InAppRater.h"
#include "game/Client.h"

// Asks for an opinion of the game when the player has just won, and plays a lot: until the player has answered, and not
// within days of a "later".
class StoreRating {
public:
    explicit StoreRating(Client& client);

    bool ShouldAsk() const;
    void OnRated(int stars);
    void OnPostponed();

    InAppRater store;

private:
    bool HasWaitedSincePostponed() const;

    Client& _client;
    bool _hasWon = false; // the last game

public:
    Lifetime lifetime;
};
