#pragma once

#include "screens/doors/VipCenterVisit.h"
#include "screens/doors/VipLevelUpVisit.h"
#include "screens/vip/VipCenterController.h"
#include "screens/vip/VipFaqController.h"
#include "screens/vip/VipLevelUpController.h"

class VipFeature {
public:
    explicit VipFeature(Client& client) {
        Visits::Answer<VipCenterVisit>(
            [&client](const VipCenterVisit& visit) { return Make<VipCenterController>(client, visit); });
        Visits::Answer<VipLevelUpVisit>(
            [&client](const VipLevelUpVisit& visit) { return Make<VipLevelUpController>(client, visit); });
    }

    static std::vector<PanelRow> Panels() {
        return {VipCenterController::Row(), VipFaqController::Row(), VipLevelUpController::Row()};
    }
};
