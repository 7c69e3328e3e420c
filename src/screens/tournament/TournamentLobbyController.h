#pragma once

#include "game/lobby/TournamentManager.h"
#include "screens/hud/LobbyScreen.h"
#include "screens/tournament/TournamentLobbyView.h"

// The lobby of one kind of tournament. Without a run the player chooses a room; with a run the player goes on in it
// until it is over, and takes the reward to the menu.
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
    void OpenStore(int64_t roomId); // for tickets; the reports name the room
    void ShowPrizes();
    void TurnPrizes(int steps);

    // The run.
    void FollowRun();
    Task<void> LookAtRun();
    Task<void> ShowRun();
    Task<void> CelebrateLevel();
    void SetState(TournamentPlayState state);
    void EndRun(); // it has ended while the player looks at it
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
    TournamentRoomPtr _room; // of the run; kept after the reward was claimed
    TournamentPlayState _state = TournamentPlayState::None;
    std::optional<std::pair<int32_t, int32_t>> _seen; // stage and losses that the player saw last
    size_t _prizeRoom = 0;
    bool _isClaimed = false;
    int64_t _levelReward = 0; // of a new level; shown later, in the menu
    Undo _hudStepsBack;
    Undo _search; // held as long as a table is sought
    Undo _reward; // is held back until it flies in the menu
    Undo _cancelling;
    Timer _second;
    std::shared_ptr<Controller> _levelUp;
    std::unique_ptr<TaskSource<void>> _levelUpClosed;
};
