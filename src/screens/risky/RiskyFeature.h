#pragma once

#include "screens/risky/RiskyLobbyController.h"
#include "screens/risky/RiskyModes.h"

class RiskyFeature {
public:
    explicit RiskyFeature(Client& client) : _modes(client) {}

    static std::vector<PanelRow> Panels() {
        const auto& [risky, vorid51] = RiskyLobbyMode::All();
        return {RiskyLobbyController::Row(risky), RiskyLobbyController::Row(vorid51)};
    }

private:
    RiskyModes _modes;
};
