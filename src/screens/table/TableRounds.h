#pragma once

#include "game/events/LeagueModels.h"
#include "game/table/GameProfileTransactionController.h"
#include "game/table/GameResultData.h"
#include "screens/table/RiskyTable.h"
#include "screens/table/TableScene.h"
#include "screens/table/TournamentTable.h"
#include "screens/table/rounds/GameStartPopup.h"
#include "screens/table/rounds/LevelUpPopup.h"
#include "screens/table/rounds/ResultPopup.h"
#include "screens/table/rounds/Scoreboard.h"

// One game after another: the wait for the start, the scores after each round, the result, the next game.
class TableRounds {
public:
    explicit TableRounds(TableScene scene);
    ~TableRounds();

    bool IsGameActive() const { return _isGameActive; }
    bool HasResult() const { return _result != nullptr; }
    void CloseScores(); // also closes the table's menu, from which the scores open
    void OnPopupClosed(const Controller& popup) { _areScoresDue &= &popup != _scoreboard.get(); }

    // The player's balances as the table shows them; nullptr for a spectator.
    const GameProfileTransactionController* Transactions() const { return _transactions.get(); }

    Event<> leavePressed;
    Event<> resultOpened;

private:
    void OnJoined(int32_t startDuration, float extraWaitTime);
    void OnGameStarted(const GameStart& start);
    void OnRoundOver(const RoundOverResponse& round);
    void OnGameResulted(const GameResultData& result, int32_t breakTime);

    void OpenStartPopup(std::chrono::seconds countdown);
    void OpenResult(const GameResultData& result, std::chrono::seconds countdown);
    void OpenScoreboard(std::vector<Player> players);
    void OnTournamentResulted(const TournamentGameResultResponse& result);
    void ClosePopups();
    void CloseResult();
    Task<void> ShowLevelUp();
    bool HasWonPoints(const GameResultData& result) const; // for the league
    Task<void> FetchStanding();
    void ShowStanding();

    std::chrono::seconds BuildingTime() const; // how long this device needs to show the table
    bool IsResultCovered() const;
    bool CanAnimateTransaction() const;
    std::chrono::milliseconds TransactionDelayDuration() const; // until the balances have stopped changing

    TableScene _scene;
    std::unique_ptr<RiskyTable> _risks; // only at tables of Risky and 51
    std::unique_ptr<TournamentTable> _tournament;
    std::unique_ptr<GameProfileTransactionController> _transactions;
    std::shared_ptr<GameStartPopup> _start;
    std::shared_ptr<ResultPopup> _result;
    std::shared_ptr<Scoreboard> _scoreboard;
    std::shared_ptr<LevelUpPopup> _levelUp;
    const int32_t _leagueEventId;                       // the season that ran when the table opened; -1 for none
    std::optional<AdditionalLeagueData> _standing;      // after the last game; empty until the server has told it
    std::vector<std::vector<PlayerScore>> _roundScores; // by round and seat
    std::vector<Player> _gameResultPlayers;             // the players of the last game, some of whom may have left
    const std::chrono::milliseconds _createdAt = FrameClock::Instance().Now();
    std::chrono::seconds _startDuration{};
    std::chrono::seconds _firstCountdown{};
    int _finishedGames = 0;
    bool _isGameActive = false;
    bool _areScoresDue = false; // set after a round, unless it was the last; until the player has closed the scores
    Timer _next;                // opens the next popup
    Timer _reset;

public:
    Lifetime lifetime;
};
