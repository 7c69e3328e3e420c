#pragma once

#include "game/Client.h"
#include "game/lobby/GameReports.h"
#include "game/lobby/RoomsManager.h"
#include "game/lobby/TimeBonusHelper.h"
#include "game/messages/TableMessages.h"
#include "game/player/CurrentUser.h"
#include "game/player/VipService.h"
#include "screens/table/FriendRequestPopup.h"
#include "screens/table/NotificationAlert.h"
#include "screens/table/felt/TableView.h"
#include "screens/table/moderator/AdminTools.h"
#include "screens/table/rounds/GameStartPopup.h"
#include "screens/table/rounds/LevelUpPopup.h"
#include "screens/table/rounds/ResultPopup.h"
#include "screens/table/rounds/Scoreboard.h"

struct ClaimTimeBonusResponse;

// The table's screen, from the join answer until the player has left: the wait for a game, its rounds, its result, the
// next game.
class TableController : public ControllerOf<TableView> {
public:
    TableController(Client& client, TableSetup setup);

    PanelName Panel() const override { return PanelName::BasicGamePanel; }
    static PanelRow Row();

    Event<LeaveTableReason> left;
    Event<JoinTableRequest> seatWanted; // by one who watches
    Event<> playNowWanted;              // at another table

    bool IsGameActive() const { return _isGameActive; }
    Question LeaveQuestion() const; // before he leaves a game

private:
    void OnViewLoaded() override;
    void OnClosed() override;
    bool OnBack() override;
    void OnSubControllerClosed(const Controller& closed) override { _areScoresDue &= &closed != _scoreboard.get(); }
    void RefreshLocalizedItemsOnView() override;

    void OnJoined(int32_t startDuration, float extraWaitTime);
    void OnGameStarted(const GameStart& start);
    void OnTileThrown(const ThrowTileResponse& thrown);
    void OnRoundOver(const RoundOverResponse& round);
    void OnGameResulted(const GameResultData& result, int32_t breakTime);
    void OnLeaveTable(const LeaveTableResponse& answer);
    void OnPlayerJoined(const Player& player);
    void OnPlayerLeft(const QString& userId);
    static void TellSpectator(const Player& player, const char* alert);

    void OpenStartPopup(std::chrono::seconds countdown);
    void OpenResult(const GameResultData& result, std::chrono::seconds countdown);
    void OpenScoreboard(std::vector<Player> players);
    void CloseOpenedViews();
    void ClosePopups();

    std::vector<Player> Players() const; // by place
    bool IsWatchAndPlay() const;
    bool IsFull() const;                       // of people
    std::chrono::seconds BuildingTime() const; // of the table
    bool IsMyTurn() const;
    bool CanAnimateTransaction() const;
    std::chrono::milliseconds TransactionDelayDuration() const; // until balances have moved
    Task<void> LeaveTable(bool mustConfirm = false);
    Task<void> OfferSeat(int32_t seat);
    Task<void> ShowLevelUp();
    Task<void> ShowFriendRequest();
    std::optional<FriendRequestIncomingResponse> TakeFriendRequest();
    void OnSeatPressed(int32_t place);
    void OnTimeBonusPressed();
    void OnTimeBonusClaimed(const ClaimTimeBonusResponse& claimed);

    Client& _client;
    TableSetup _setup;
    NotificationAlert _alert;
    std::shared_ptr<Table> _table;
    std::unique_ptr<GameProfileTransactionController> _transactions; // for a player with a seat
    std::shared_ptr<GameStartPopup> _start;
    std::shared_ptr<ResultPopup> _result;
    std::shared_ptr<Scoreboard> _scoreboard;
    std::shared_ptr<AdminTools> _adminTools;
    std::shared_ptr<LevelUpPopup> _levelUp;
    std::vector<std::vector<PlayerScore>> _roundScores; // by round and seat
    std::vector<Player> _gameResultPlayers;             // those of the last game, though some may have gone
    std::vector<Player> _spectators;
    std::vector<FriendRequestIncomingResponse> _friendRequests;
    QString _owner; // of a table among friends
    const std::chrono::milliseconds _createdAt = FrameClock::Instance().Now();
    std::chrono::seconds _startDuration{};
    bool _isGameActive = false;
    bool _isAskingToLeave = false;
    bool _isFriendAsking = false;
    bool _areScoresDue = false; // after a round that was not the last, until the player has closed them
    Timer _next;                // popup
    Timer _reset;
    Timer _bonusCollected;
};
