#pragma once

#include "screens/express/ExpressReports.h"
#include "screens/express/ExpressSounds.h"
#include "screens/express/ExpressView.h"
#include "screens/hud/LobbyScreen.h"

// The train as the player sees it: he stakes, rides, gets off in time or not. It is entered and left like a lobby.
class ExpressController : public LobbyScreen<ExpressView> {
public:
    ExpressController(Client& client, EEventDirectory from);

    PanelName Panel() const override { return PanelName::ExpressEventView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void OnOpened() override;
    void OnClosed() override;
    bool OnBack() override;
    Task<bool> AskToLeave() override;

    void FollowTrain();
    Task<void> Arrive();
    void OnTrainState(ExpressTrainState state);
    void OnBet(const ExpressPlayerModel& player, int64_t added);
    Task<void> Stake(int option);
    Task<void> GetOff();
    Task<void> ReportLeague();
    Task<void> OpenLeague();
    void OpenRules();
    void OnSecond();
    Task<void> TellEnd();

    EEventDirectory _from;
    ExpressReports _reports;
    ExpressSounds _sounds;
    int32_t _eventId = -1; // of its league's season
    std::optional<std::chrono::milliseconds> _seasonEnd;
    Timer _second;
    bool _isOver = false; // the season, and he has been told
};
