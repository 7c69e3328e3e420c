#pragma once

#include "screens/doors/Foyer.h"
#include "screens/menu/MainController.h"
#include "screens/menu/NotificationQuestion.h"

class MenuFeature {
public:
    explicit MenuFeature(Client& client) : _notifications(client) {
        Foyer::Instance().SetMenu(Make<MainController>(client));
    }
    ~MenuFeature() { Foyer::Instance().SetMenu(nullptr); }

    static std::vector<PanelRow> Panels() { return {MainController::Row()}; }

private:
    NotificationQuestion _notifications;
};
