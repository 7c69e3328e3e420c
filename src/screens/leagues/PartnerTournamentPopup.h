#pragma once

#include "engine/navigation/Controller.h"
#include "game/Client.h"
#include "screens/leagues/PartnerTournamentView.h"

// Leads to the tournament's page, or to the league in which players qualify for it.
class PartnerTournamentPopup : public Popup<PartnerTournamentView> {
public:
    explicit PartnerTournamentPopup(Client& client) : _client(client) {}

    PanelName Panel() const override { return PanelName::HuaweiTournamentPopupView; }

    bool IsLeagueWanted() const { return _isLeagueWanted; }

private:
    void OnViewLoaded() override;
    void OpenPage();
    void Act();
    void Track(const char* deed) const;

    Client& _client;
    bool _isLeagueWanted = false;
};
