#pragma once

#include "screens/wheel/SpinWheelController.h"
#include "screens/wheel/SpinWheelTutorialPopup.h"

// Both wheels, and the way to them.
class WheelFeature {
public:
    explicit WheelFeature(Client& client);

    static std::vector<PanelRow> Panels() {
        std::vector<PanelRow> rows = SpinWheelController::Rows();
        rows.push_back(SpinWheelTutorialPopup::Row());
        return rows;
    }

private:
    Task<WheelEnd> Visit(WheelVisit visit);
    Task<void> ShowLatePrize();
    Task<bool> Prepare(WheelVisit visit);
    Task<void> LandTickets(Task<void> tickets);
    Task<void> Land(int64_t chips);

    Client& _client;
    WheelDoor _door;
    bool _isVisited = false;

public:
    Lifetime lifetime;
};
