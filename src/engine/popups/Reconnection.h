#pragma once

#include "engine/popups/Transition.h"
#include "game/protocol/GameService.h"

// What the login can do for those who have lost the game, or leave it.
struct LoginRoad {
    std::function<bool()> isActive;
    std::function<void()> reconnect;
    std::function<void()> logout;
};

// No lost connection leaves the player on a dead screen: he confirms, or it begins at once; then all screens close
// behind the curtain, and the login runs again.
class Reconnection : public Single<Reconnection> {
public:
    Reconnection(GameService& game, Transition& transition);

    LoginRoad login; // filled at start-up

    void OnPermissionChanged(); // of the social network: the next login happens without a question
    Task<void> Logout();

private:
    Task<void> OnDisconnected();
    void CloseScreens();

    GameService& _game;
    Transition& _transition;
    bool _showReconnectPopup = true;

public:
    Lifetime lifetime;
};
