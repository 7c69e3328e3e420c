#pragma once

#include "game/messages/Rooms.h"
#include "game/player/LoginEvents.h"

class CurrentUser;

// The offer to watch a video and play a game without a stake: a few times after each login, and only with few chips.
class WatchAndPlayController {
public:
    WatchAndPlayController(LoginEvents& login, const CurrentUser& user);

    bool IsWatchAndPlayActive() const;
    void OnGameStarted() { ++_totalPlayCount; } // also one that goes on after a lost connection

private:
    const CurrentUser& _user;
    WatchAndPlayRoom _room;
    int32_t _totalPlayCount = 0;

public:
    Lifetime lifetime;
};
