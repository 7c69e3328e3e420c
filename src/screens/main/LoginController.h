#pragma once

#include "engine/popups/Reconnection.h"
#include "game/account/LoginFlow.h"
#include "screens/main/LoginView.h"
#include "screens/main/MainController.h"
#include "screens/table/GameCreator.h"

// Everything between the start and the main menu, and again after a logout or a lost connection.
class LoginController : public ControllerOf<LoginView> {
public:
    LoginController(LoginParts parts, Transition& transition, std::shared_ptr<MainController> menu,
                    GameCreator& tables);

    PanelName Panel() const override { return PanelName::LoginPanel; }
    static PanelRow Row();

    Task<void> LogIn(LoginType type);
    Task<void> Reconnect(); // behind the curtain, which it opens at the end
    Task<void> Logout();

private:
    void OnViewLoaded() override;
    void OnViewUnloaded() override { view = nullptr; }

    Task<void> Fail(Error error);
    Task<bool> OfferUpdate(ForceUpdate update); // false if nobody may play without it
    Task<void> AcceptTerms(UserLegal legal);
    Task<void> Enter(UserLocation location);
    Task<void> ShowButtons();

    LoginParts _parts;
    Transition& _transition;
    std::shared_ptr<MainController> _menu;
    GameCreator& _tables;
    std::shared_ptr<LoginFlow> _flow;
};
