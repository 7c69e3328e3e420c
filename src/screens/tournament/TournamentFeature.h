#pragma once

#include "screens/doors/TournamentRulesVisit.h"
#include "screens/tournament/TournamentEntry.h"
#include "screens/tournament/TournamentLobbyController.h"
#include "screens/tournament/TournamentRulesPopup.h"

class TournamentFeature {
public:
    explicit TournamentFeature(Client& client) : _entry(client) {
        Visits::Answer<TournamentRulesVisit>([&client](const TournamentRulesVisit& visit) {
            return Make<TournamentRulesPopup>(client, visit.Selection);
        });
    }

    static std::vector<PanelRow> Panels() { return {TournamentLobbyController::Row(), TournamentRulesPopup::Row()}; }

private:
    TournamentEntry _entry;
};
