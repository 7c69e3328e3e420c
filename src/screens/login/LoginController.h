#pragma once

#include "engine/popups/HomeScreen.h"
#include "engine/popups/Reconnection.h"
#include "game/player/LoginFlow.h"
#include "screens/login/LoginView.h"
#include "screens/menu/MainController.h"
#include "screens/table/GameCreator.h"

// Everything between the start and the main menu, and again after a logout or a lost connection.
class LoginController : public HomeScreen<LoginView>, public IGuestIdentityPopupHandler {
public:
    LoginController(LoginParts parts, Transition& transition, std::shared_ptr<MainController> menu,
                    GameCreator& tables);

    PanelName Panel() const override { return PanelName::LoginPanel; }
    static PanelRow Row();

    // Before the very first login the player plays a game by hand; true if he then wants to play on.
    std::function<Task<bool>()> openFirstTutorial;

    Event<> menuEntered; // and seen, after a login

    Task<void> Start(); // as far as the buttons, or further for who is still signed in at the social network
    Task<void> LogIn(LoginType type, bool playsNow = false);
    Task<void> Reconnect(); // behind the curtain, which it opens at the end
    Task<void> Logout();
    Task<void> LogoutAndLoginWithFacebook();

private:
    void OnViewLoaded() override;
    void OnViewUnloaded() override { view = nullptr; }

    Task<bool> PrepareFirstGame();
    Task<void> DownloadContent();
    Task<bool> IsSignedInAtFacebook();

    Task<void> Fail(Error error);
    Task<void> ExplainSuspension();
    Task<void> ShowBan(Error error);
    Task<void> InsistOnUpdate(ForceUpdate update);
    Task<void> OfferUpdate(ForceUpdate update);

    Task<bool> VerifyLegally(UserLegal legal); // false if the connection was lost meanwhile
    Task<void> Enter(UserLocation location, bool playsNow);
    Task<bool> IsSeated(bool playsNow);
    Task<void> BeSeen();
    Task<void> ShowButtons();

    Task<bool> ShowLinkIdentityPopup() override;
    Task<QString> ShowAccountSelectionPopup(ExistingGuestUser remoteUser) override;
    Task<void> ShowAccountNotSaved() override;

    LoginParts _parts;
    Transition& _transition;
    std::shared_ptr<MainController> _menu;
    GameCreator& _tables;
    std::shared_ptr<LoginFlow> _flow;
    bool _isReconnecting = false;
    bool _isVerifying = false; // a question of the law is on the screen
};
