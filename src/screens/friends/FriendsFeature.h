#pragma once

#include "screens/doors/FriendsVisit.h"
#include "screens/friends/ChipGiftsController.h"
#include "screens/friends/FriendsController.h"
#include "screens/friends/InvitationLinkPopup.h"
#include "screens/friends/LeaderboardPopup.h"

class FriendsFeature {
public:
    explicit FriendsFeature(Client& client) : _invitation(client) {
        Visits::Answer<FriendsVisit>(
            [&client, this](const FriendsVisit&) { return Make<FriendsController>(client, _invitation); });
        Visits::Answer<ChipGiftsVisit>([&client](const ChipGiftsVisit&) { return Make<ChipGiftsController>(client); });
        Visits::Answer<InvitationLinkVisit>(
            [this](const InvitationLinkVisit&) { return Make<InvitationLinkPopup>(_invitation); });
        Visits::Answer<LeaderboardVisit>([&client](const LeaderboardVisit&) { return Make<LeaderboardPopup>(client); });
    }

    static std::vector<PanelRow> Panels() {
        return {FriendsController::Row(), ChipGiftsController::Row(), InvitationLinkPopup::Row(),
                LeaderboardPopup::Row()};
    }

private:
    InvitationLink _invitation;
};
