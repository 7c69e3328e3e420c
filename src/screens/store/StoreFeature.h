#pragma once

#include "screens/store/StoreController.h"

class StoreFeature {
public:
    explicit StoreFeature(Client& client) : _sales(client) {
        Visits::Answer<StoreVisit>(
            [this, &client](const StoreVisit& visit) { return Make<StoreController>(client, _sales, visit); });
    }

    static std::vector<PanelRow> Panels() { return {StoreController::Row()}; }

private:
    StoreSales _sales;
};
