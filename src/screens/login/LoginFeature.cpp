#include "screens/login/LoginFeature.h"

#include "engine/popups/Reconnection.h"

LoginFeature::LoginFeature(Client& client) : _login(Make<LoginController>(client)) {
    LoginController& login = *_login;
    Reconnection::Instance().login = {.start = [&login] { login.Start(); },
                                      .isActive = [&login] { return login.IsActive(); },
                                      .leadsToMenu = [&login] { return login.LeadsToMenu(); },
                                      .reconnect = [&login] { login.Reconnect(); },
                                      .logout = [&login] { login.Logout(); },
                                      .logoutAndLoginWithFacebook = [&login] { login.LogoutAndLoginWithFacebook(); }};
}
