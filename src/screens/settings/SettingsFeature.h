#pragma once

#include "screens/doors/FaqVisit.h"
#include "screens/settings/FaqController.h"

class Client;

// What the player sets up, and where he finds help.
class SettingsFeature {
public:
    explicit SettingsFeature(Client&) {
        Visits::Answer<FaqVisit>([](const FaqVisit&) { return Make<FaqController>(); });
    }

    static std::vector<PanelRow> Panels() { return {FaqController::Row()}; }
};
