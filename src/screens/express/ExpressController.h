#pragma once

#include "screens/express/ExpressReports.h"
#include "screens/express/ExpressSounds.h"
#include "screens/express/ExpressView.h"
#include "screens/hud/LobbyScreen.h"

// The train as the player sees it: he stakes, rides, gets off in time or not. It is entered and left like a lobby.
class ExpressController : public LobbyScreen<ExpressView> {
public:
    ExpressController(Client& client, EEventDirectory from, bool isReturning);

    PanelName Panel() const override { return PanelName::ExpressEventView; }
    static PanelRow Row();
    static PanelRow CurtainRow();

    QString Farewell() const; // for the menu: that the season is over, if he does not know it yet

private:
    void OnViewLoaded() override;
    void OnOpened() override;
    void OnClosed() override;
    bool OnBack() override;
    Task<bool> AskToLeave() override;

    void FollowTrain();
    void ReportSeen() const;
    Task<void> Arrive();
    Task<void> Welcome();
    Task<void> Refresh();
    void OnTrainState(ExpressTrainState state);
    void OnBet(const ExpressPlayerModel& player, int64_t added);
    Task<void> SwallowStake();
    Task<void> OnJumpedOff(ExpressPlayerModel player);
    Task<void> Stake(int option);
    bool CanGetOff() const;
    Task<void> GetOff();
    Task<void> ReportLeague();
    Task<void> OpenLeague();
    Task<void> ShowLeague();
    void OpenRules();
    void OnSecond();
    std::optional<std::chrono::seconds> SeasonRest() const;
    Task<void> TellEnd();

    EEventDirectory _from;
    bool _isReturning; // without fog and welcome
    ExpressReports _reports;
    ExpressSounds _sounds;
    int32_t _eventId = -1; // of its league's season
    std::optional<std::chrono::milliseconds> _seasonEnd;
    Timer _second;
    Undo _curtain;
    bool _isArriving = true;
    bool _isStale = false;   // since he was away
    bool _owesRules = false; // to who is here for the first time
    bool _isOver = false;    // the season, and he has been told
    bool _isPutOut = false;
    bool _mustLeave = false;
};
