#pragma once

#include "screens/leagues/LeagueChampsPopup.h"
#include "screens/leagues/LeagueController.h"
#include "screens/leagues/LeagueRewardsPopup.h"
#include "screens/leagues/PartnerTournamentView.h"

class LeaguesFeature {
public:
    explicit LeaguesFeature(Client& client) {
        Visits::Answer<LeagueVisit>([&client](LeagueVisit visit) { return Make<LeagueController>(client, visit); });
        Visits::Answer<LeagueRewardVisit>(
            [&client](LeagueRewardVisit visit) { return Make<LeagueRewardsPopup>(client, visit); });
    }

    static std::vector<PanelRow> Panels() {
        return {LeagueController::Row(), LeagueChampsPopup::Row(), LeagueRewardsPopup::Row(),
                PartnerTournamentView::Row()};
    }
};
