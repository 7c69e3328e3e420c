#pragma once

#include "screens/doors/FriendsVisit.h"
#include "screens/friends/ChipGiftsController.h"
#include "screens/friends/FriendsController.h"
#include "screens/friends/InvitationLinkPopup.h"
#include "screens/friends/LeaderboardPopup.h"

class FriendsFeature {
public:
    explicit FriendsFeature(Client& client) {
        Visits::Answer<FriendsVisit>([&client](const FriendsVisit&) { return Make<FriendsController>(client); });
        Visits::Answer<ChipGiftsVisit>(
            [&client](const ChipGiftsVisit& visit) { return Make<ChipGiftsController>(client, visit); });
        Visits::Answer<InvitationLinkVisit>(
            [&client](const InvitationLinkVisit&) { return Make<InvitationLinkPopup>(client); });
        Visits::Answer<LeaderboardVisit>([&client](const LeaderboardVisit&) { return Make<LeaderboardPopup>(client); });
    }

    static std::vector<PanelRow> Panels() {
        return {FriendsController::Row(), ChipGiftsController::Row(), InvitationLinkPopup::Row(),
                LeaderboardPopup::Row()};
    }
};
