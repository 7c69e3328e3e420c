#pragma once

#include "engine/review/InAppRater.h"
#include "game/Client.h"

// Whoever has just won, and plays a lot, is asked what he thinks of the game: until he has told it, and not within days
// of a "later".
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
