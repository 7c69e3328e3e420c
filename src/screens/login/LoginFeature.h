#pragma once

#include "screens/login/AccountSelectPopup.h"
#include "screens/login/AgeVerificationPopup.h"
#include "screens/login/LegalPopup.h"
#include "screens/login/LoginController.h"

class LoginFeature {
public:
    explicit LoginFeature(Client& client);

    static std::vector<PanelRow> Panels() {
        return {LoginController::Row(), LegalPopup::Row(), AgeVerificationPopup::Row(), AccountSelectPopup::Row()};
    }

private:
    std::shared_ptr<LoginController> _login;
};
