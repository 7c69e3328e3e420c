#pragma once

#include "game/Client.h"
#include "sdk/core/Timer.h"

// Without the Social Pack a player may write only during a game, and for some seconds after it or after sitting down.
class ChatLock {
public:
    explicit ChatLock(Client& client);

    bool IsLocked() const { return _isLocked; }

    Event<> changed;
    Event<> timeIsUp;

private:
    void Begin();
    void Open();

    Client& _client;
    bool _isPlaying = false;
    bool _isLocked = false;
    Timer _end;

public:
    Lifetime lifetime;
};
