#pragma once

#include "screens/doors/Campaigns.h"
#include "screens/fortune/FortuneController.h"
#include "screens/fortune/FortuneRulesPopup.h"
#include "screens/fortune/FortuneTutorialPopup.h"

// The fortune teller, and the way to her.
class FortuneFeature {
public:
    explicit FortuneFeature(Client& client) : _client(client) {
        _door.Enter = [this](EEventDirectory from) { return Enter(from); };
        Campaigns::Instance().Add({.Id = 1019,
                                   .Priority = 5,
                                   .IsAlwaysShown = true,
                                   .Locations = {CampaignShowLocation::MainFirstEnter},
                                   .MayOpen = [this] { return MayIntroduce(); },
                                   .Show = [this] { return Introduce(); }});
    }

    static std::vector<PanelRow> Panels() {
        return {FortuneController::Row(), FortuneRulesPopup::Row(), FortuneTutorialPopup::Row()};
    }

private:
    bool MayIntroduce() const;
    Task<Campaign::Flight> Introduce();
    Task<void> Enter(EEventDirectory from);

    Client& _client;
    FortuneDoor _door;

public:
    Lifetime lifetime;
};
