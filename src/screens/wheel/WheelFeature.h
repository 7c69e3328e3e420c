#pragma once

#include "screens/doors/Campaigns.h"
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
    void AddCampaigns();
    bool TurnsFor(bool isFree) const;
    bool HasNewLeague() const;
    Task<Campaign::Flight> Introduce();
    Task<Campaign::Flight> LeadToWheel();
    Task<Campaign::Flight> LeadToLeague();
    Task<WheelEnd> Visit(WheelVisit visit);
    Task<void> ShowLatePrize();
    // `isAwaited` by the player, who is told if it cannot open.
    Task<bool> Prepare(WheelVisit visit, bool isAwaited, int number);
    Task<void> LandTickets(Task<void> tickets);
    Task<void> Land(int64_t chips);

    Client& _client;
    WheelDoor _door;
    int _visits = 0;
    int _present = 0;           // the number of the visit that is under way, or 0
    bool _isIntroduced = false; // reset at each login, like the next one
    bool _hasLedToWheel = false;

public:
    Lifetime lifetime;
};
