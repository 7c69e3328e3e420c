#pragma once

#include "game/lobby/TournamentManager.h"
#include "screens/hud/LobbyScreen.h"
#include "screens/tournament/TournamentLobbyView.h"

// The lobby of one kind of tournament. Who has no run chooses a room; who has one goes on in it until it is over, and
// takes home what it has brought.
class TournamentLobbyController : public LobbyScreen<TournamentLobbyView> {
public:
    TournamentLobbyController(Client& client, TournamentSelectionType selection);

    PanelName Panel() const override { return PanelName::TournamentLobbyView; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void OnOpened() override;
    void OnClosed() override;
    bool OnBack() override;
    void OnSubControllerClosed(const Controller& closed) override;
    void RefreshLocalizedItemsOnView() override;
    Task<bool> AskToLeave() override;

    void ListenToView();
    void ListenToServer();
    void EndSearch();
    void ShowContent();
    void FollowTime();

    // The rooms.
    std::vector<TournamentRoomPtr> Rooms() const { return _client.tournaments.RoomsOf(_selection); }
    Task<void> JoinRoom(int index);
    Task<void> OfferTickets(int64_t roomId);
    void OpenStore(int64_t roomId); // of the room that costs too much
    void ShowPrizes();
    void TurnPrizes(int steps);

    // The run.
    void FollowRun();
    Task<void> LookAtRun();
    Task<void> ShowRun();
    Task<void> CelebrateLevel();
    void SetState(TournamentPlayState state);
    void EndRun(); // before the player's eyes
    void Play();
    void OnPlayNow(const PlayNowResponse& answer);
    void OnTableJoined(const TournamentJoinTableResponse& joined);
    Task<void> CancelSearch();
    Task<void> Retry();
    void PassRetry();
    Task<void> Claim();
    Task<void> TakeHome();
    void ShowSpending(const TournamentUserInfoUpdateResponse& update);
    Task<void> ExplainAndLeave(QString message);

    TournamentSelectionType _selection;
    TournamentRoomPtr _room; // of the run, also when it is claimed
    TournamentPlayState _state = TournamentPlayState::None;
    std::optional<std::pair<int32_t, int32_t>> _seen; // stage and losses, as he has seen them last
    size_t _prizeRoom = 0;
    bool _isClaimed = false;
    int64_t _levelReward = 0; // which waits for the menu
    Undo _hudStepsBack;
    Undo _cancelling;
    Timer _second;
    std::shared_ptr<Controller> _levelUp;
    std::unique_ptr<TaskSource<void>> _levelUpClosed;
};
