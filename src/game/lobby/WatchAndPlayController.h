#pragma once

#include "game/messages/Rooms.h"
#include "game/player/LoginEvents.h"

class CurrentUser;

// The offer to watch a video and play a game without a stake: a few times after each login, and only with few chips.
class WatchAndPlayController {
public:
    WatchAndPlayController(LoginEvents& login, const CurrentUser& user);

    bool IsWatchAndPlayActive() const;
    bool IsGameDue() const { return _isGameDue; } // for a video, until its first round begins
    void OnWatched() { _isGameDue = true; }
    void OnRoundStarted(bool isNewGame); // else the server has counted it already

private:
    int64_t PlaysLeft() const { return int64_t{_room.RemainingPlayCount} - _totalPlayCount; }

    const CurrentUser& _user;
    WatchAndPlayRoom _room;
    int32_t _totalPlayCount = 0;
    bool _isGameDue = false;

public:
    Lifetime lifetime;
};
