#pragma once

#include "screens/hud/HudController.h"

class HudFeature {
public:
    explicit HudFeature(Client& client) : _hud(Make<HudController>(client)) {}

    static std::vector<PanelRow> Panels() { return {HudController::Row()}; }

private:
    std::shared_ptr<HudController> _hud;
};
