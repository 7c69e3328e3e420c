#pragma once

#include "game/events/HuaweiTournamentService.h"
#include "game/events/LeaguesManager.h"
#include "screens/doors/Campaigns.h"
#include "screens/leagues/LeagueChampsPopup.h"
#include "screens/leagues/LeagueController.h"
#include "screens/leagues/LeagueRewardsPopup.h"
#include "screens/leagues/PartnerTournamentPopup.h"

class LeaguesFeature {
public:
    explicit LeaguesFeature(Client& client) : _client(client) {
        Visits::Answer<LeagueVisit>([&client](LeagueVisit visit) { return Make<LeagueController>(client, visit); });
        using enum CampaignShowLocation;
        Campaigns::Instance().Add(
            {.Id = 1020,
             .Priority = 10,
             .IsAlwaysShown = true,
             .Locations = {MainFirstEnter, MainAfterGame, MainAfterLobby, RiskyLobbyAfterGame, Vorid51LobbyAfterGame,
                           MainAfterLeagues, MainAfterSpinWheel, MainAfterLeagueRefresh},
             .LeastLevel = 4,
             .MayOpen = [&client] { return client.leagues.GetAClaimableCompletedEventModel() != nullptr; },
             .Show = [this] { return ShowReward(); }});
        Campaigns::Instance().Add(
            {.Id = 1024,
             .Priority = 2,
             .IsAlwaysShown = true,
             .Locations = {MainFirstEnter, HuaweiTournamentPopupAfterLeagueRewardCollected, MainAfterSpinWheel},
             .MayOpen = [&client] { return client.partnerTournament.ShouldOpen(); },
             .Show = [this] { return ShowTournament(); }});
    }

    static std::vector<PanelRow> Panels() {
        return {LeagueController::Row(), LeagueChampsPopup::Row(), LeagueRewardsPopup::Row(),
                PartnerTournamentView::Row()};
    }

private:
    Task<Campaign::Flight> ShowReward() {
        const LeagueClaimableCompletedEventModel* reward = _client.leagues.GetAClaimableCompletedEventModel();
        if (!reward)
            co_return std::nullopt;
        const auto popup = Make<LeagueRewardsPopup>(_client, reward->Id, reward->LeagueEvent);
        if (!co_await popup->Fetch())
            co_return std::nullopt;
        co_await Campaigns::Instance().Present(popup);
        co_return popup->Landed();
    }

    Task<Campaign::Flight> ShowTournament() {
        _client.partnerTournament.SetAsShownInThisSession();
        const auto popup = Make<PartnerTournamentPopup>(_client);
        co_await Campaigns::Instance().Present(popup);
        if (popup->IsLeagueWanted()) {
            Campaigns::Instance().Leave();
            _client.leagues.OnLeagueRedirection.Raise(
                _client.leagues.GetCurrentEventId(ELeagueEvent::CHAMPIONSHIPS_101), ELeagueEvent::CHAMPIONSHIPS_101,
                ELeagueDirectory::AutoOpen);
        }
        co_return std::nullopt;
    }

    Client& _client;

public:
    Lifetime lifetime;
};
