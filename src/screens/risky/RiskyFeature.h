#pragma once

#include "screens/risky/RiskyLobbyController.h"
#include "screens/risky/RiskyModes.h"

class RiskyFeature {
public:
    explicit RiskyFeature(Client& client) : _modes(client) {}

    static std::vector<PanelRow> Panels() { return {RiskyLobbyController::Row()}; }

private:
    RiskyModes _modes;
};
