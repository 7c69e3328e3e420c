#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "screens/doors/LeagueVisit.h"
#include "screens/leagues/LeagueView.h"

class LeagueController : public Popup<LeagueView> {
public:
    LeagueController(Client& client, LeagueVisit visit) : _client(client), _visit(visit) {}

    PanelName Panel() const override { return PanelName::LeagueView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void RefreshLocalizedItemsOnView() override { Show(); }
    void Show();
    Task<void> CountDown();
    Task<void> ShowChampions();

    Client& _client;
    LeagueVisit _visit;
};
