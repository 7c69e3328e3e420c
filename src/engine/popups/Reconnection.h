#pragma once

#include "engine/popups/Transition.h"
#include "game/connection/GameService.h"

// The login's services for starting the game, for a lost connection and for leaving.
struct LoginRoad {
    std::function<void()> start;
    std::function<bool()> isActive;    // on the screen
    std::function<bool()> leadsToMenu; // also behind the curtain
    std::function<void()> reconnect;
    std::function<void()> logout;
    std::function<void()> logoutAndLoginWithFacebook;
};

// No lost connection leaves the player on a dead screen: a popup asks, or reconnecting begins at once; then all screens
// close behind the curtain, and the login runs again. Also tells when the server goes down for maintenance.
class Reconnection : public Single<Reconnection> {
public:
    Reconnection(GameService& game, Transition& transition);

    LoginRoad login; // filled by the login's module at start-up

    void LogInAnew(); // without a question
    Task<void> Logout() { return Leave(login.logout); }
    Task<void> LogoutAndLoginWithFacebook() { return Leave(login.logoutAndLoginWithFacebook); }

    Event<> screensClosed; // whoever keeps something of the lost session forgets it

    bool IsUnderWay() const { return _isUnderWay; } // until all screens have closed

private:
    Task<void> OnDisconnected();
    Task<void> OnUnderMaintenance(QString message);
    Task<void> Leave(std::function<void()> next);
    Task<void> CoverScreens();
    void CloseScreens();

    GameService& _game;
    Transition& _transition;
    bool _isUnderWay = false; // to the login
    bool _showReconnectPopup = true;
    bool _hasMaintenancePopupShown = false;

public:
    Lifetime lifetime;
};
