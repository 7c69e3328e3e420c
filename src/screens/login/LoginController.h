#pragma once

#include "engine/popups/HomeScreen.h"
#include "engine/popups/Reconnection.h"
#include "game/LoginFlow.h"
#include "game/player/GuestIdentityPlatform.h"
#include "screens/login/LoginView.h"

// Everything between the start and the main menu, and again after a logout or a lost connection.
class LoginController : public HomeScreen<LoginView>,
                        public IGuestIdentityPopupHandler,
                        public Single<LoginController> {
public:
    explicit LoginController(Client& client);

    PanelName Panel() const override { return PanelName::LoginPanel; }
    static PanelRow Row();

    Task<void> Start(); // shows the buttons, or goes on if the player is still signed in at the social network
    Task<void> LogIn(LoginType type, bool playsNow = false);
    Task<void> Reconnect(); // behind the curtain; opens it at the end
    Task<void> Logout();
    Task<void> LogoutAndLoginWithFacebook();
    bool LeadsToMenu() const { return IsActive() || _isBeforeEntry; }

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
    Task<bool> HearOfTable(std::chrono::milliseconds longest); // false if the server says nothing of one
    bool MayReturnToTournament(UserLocation location) const;
    Task<bool> ReturnToTournament();
    Task<bool> ReturnToTrain();
    Task<void> BeSeen();
    Task<void> ShowButtons();

    Task<bool> ShowLinkIdentityPopup() override;
    Task<QString> ShowAccountSelectionPopup(ExistingGuestUser remoteUser) override;
    Task<void> ShowAccountNotSaved() override;

    Client& _client;
    Transition& _transition;
    std::shared_ptr<LoginFlow> _flow;
    bool _isReconnecting = false;
    bool _isBeforeEntry = false; // a login runs that may still fail
    bool _isVerifying = false;   // the terms or the question for the age are on the screen
    bool _hasLostTable = false;  // the table to which the player should return has closed since the login began
};
