#pragma once

#include "screens/doors/Foyer.h"
#include "screens/menu/MainController.h"
#include "screens/menu/ModesAtOnce.h"

class MenuFeature {
public:
    explicit MenuFeature(Client& client) : _modes(client) { Foyer::Instance().SetMenu(Make<MainController>(client)); }
    ~MenuFeature() { Foyer::Instance().SetMenu(nullptr); }

    static std::vector<PanelRow> Panels() { return {MainController::Row()}; }

private:
    ModesAtOnce _modes;
};
