#pragma once

#include "screens/doors/TableDoor.h"
#include "screens/store/StoreController.h"

class StoreFeature {
public:
    explicit StoreFeature(Client& client) : _sales(client) {
        Visits::Answer<StoreVisit>([this, &client](StoreVisit visit) {
            if (visit.From == StoreOrigin::Main && TableDoor::Instance().hasTable()) { // its menu says no more
                visit.From = StoreOrigin::Game;
                visit.Location = "table";
                visit.Context = "room";
            }
            return Make<StoreController>(client, _sales, visit);
        });
    }

    static std::vector<PanelRow> Panels() { return {StoreController::Row()}; }

private:
    StoreSales _sales;
};
