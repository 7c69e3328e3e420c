#pragma once

#include "screens/fortune/FortuneController.h"
#include "screens/fortune/FortuneRulesPopup.h"
#include "screens/fortune/FortuneTutorialPopup.h"

// The fortune teller, and the way to her.
class FortuneFeature {
public:
    explicit FortuneFeature(Client& client) : _client(client) {
        _door.Enter = [this](EEventDirectory from) { return Enter(from); };
    }

    static std::vector<PanelRow> Panels() {
        return {FortuneController::Row(), FortuneRulesPopup::Row(), FortuneTutorialPopup::Row()};
    }

private:
    Task<void> Enter(EEventDirectory from);

    Client& _client;
    FortuneDoor _door;

public:
    Lifetime lifetime;
};
