#pragma once

#include "screens/express/ExpressReports.h"
#include "screens/express/ExpressSounds.h"
#include "screens/express/ExpressView.h"
#include "screens/hud/LobbyScreen.h"

// The train as the player sees it: stake, ride, and get off in time or lose. It is entered and left like a lobby.
class ExpressController : public LobbyScreen<ExpressView> {
public:
    ExpressController(Client& client, EEventDirectory from, bool isReturning);

    PanelName Panel() const override { return PanelName::ExpressEventView; }
    static PanelRow Row();
    static PanelRow CurtainRow();

    QString Farewell() const; // tells in the menu that the season is over, if the player has not read it yet

private:
    void OnViewLoaded() override;
    void OnOpened() override;
    void OnClosed() override;
    void OnSubControllerClosed(const Controller& child) override;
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
    bool _isReturning; // then there is no fog and no welcome
    ExpressReports _reports;
    ExpressSounds _sounds;
    int32_t _eventId = -1; // the season of the train's league
    std::optional<std::chrono::milliseconds> _seasonEnd;
    Timer _second;
    Undo _curtain;
    bool _isArriving = true;
    bool _isStale = false; // the game was paused since the last answer
    bool _owesRules;       // on the first visit
    bool _isOver = false;  // the season has ended, and the player has been told
    bool _isPutOut = false;
    bool _mustLeave = false;
};
