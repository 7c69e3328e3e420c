#pragma once

#include "screens/fortune/FortuneReports.h"
#include "screens/fortune/FortuneScenes.h"
#include "screens/hud/LobbyScreen.h"

// A visit to the fortune teller: her lobby, a game with cups step by step, and the rewards. She is entered and left
// like a lobby. From each state there is a way on or out, whatever fails.
class FortuneController : public LobbyScreen<FortuneView> {
public:
    FortuneController(Client& client, EEventDirectory from);

    PanelName Panel() const override { return PanelName::FortuneTellerView; }
    static PanelRow Row();

private:
    using Step = Task<void> (FortuneController::*)();

    void OnViewLoaded() override;
    void OnOpened() override;
    void OnClosed() override;
    bool OnBack() override;
    void RefreshLocalizedItemsOnView() override { Fill(); }
    void OnPaused(bool isPaused);
    Task<bool> AskToLeave() override;

    FortuneTellerDetailsModel Now() const;
    bool IsInGame() const;
    void Fill();
    void FillCups();
    void FillKeys();
    void KeepHud(bool isKept); // shows the balances also during a game
    void OnSecond();

    Task<void> Do(Step step); // one step at a time
    Task<bool> IsUpToDate();
    Task<void> ShowPresent();
    void OnAction();
    void OnSecondAction();
    Task<void> Arrive();
    Task<void> Greet();
    Task<void> Settle();
    Task<void> Join();
    Task<void> SkipRest();
    Task<void> LookAfterRest();
    Task<void> Continue();
    Task<void> Retry();
    Task<void> Choose();
    Task<bool> Turn(int cup);
    Task<void> TakeRewards();
    Task<void> LeaveFortune();
    Task<void> FinishFortune();
    Task<void> Collect();
    Task<void> CollectReward(FortuneTellerRewardModel reward);
    Task<void> OpenWheel();
    Task<void> LeaveWheel();

    template <class Answer> Task<Answer> Hear(Task<Answer> answer);
    Task<bool> CanPay(std::optional<EntryFeeModel> fee);
    Task<void> PlayFee(std::optional<EntryFeeModel> fee);
    Task<void> TellFailure();
    Task<void> TellEnd();
    Task<void> BuyTickets();
    Task<void> Land(StoreResult bought);

    EEventDirectory _from;
    FortuneReports _reports;
    FortuneTellerService& _fortune;
    int32_t _eventId = -1;
    int _cup = -1; // the last pressed one
    FortuneStay _stay;
    bool _isOver = false; // the event has ended, and the player has been told
    std::chrono::milliseconds _nextLook{0};
    std::optional<TaskSource<void>> _ticketsSpent;
    Timer _second;
};
