#pragma once

#include "engine/kit/RecordList.h"
#include "engine/navigation/Controller.h"
#include "game/events/LeagueModels.h"
#include "game/table/GameResultData.h"
#include "screens/table/felt/TableView.h"
#include "sdk/core/Countdown.h"

// Replay: a drawn game of a tournament. Nothing: a decided one, after which the player leaves at will.
enum class AfterGame { NextGame, WayOut, Replay, Nothing };

// The result of a game, and the break after it.
struct GameEnd {
    GameResultData Result;
    bool IsTeamGame = false;
    QString UserId;
    std::chrono::seconds Countdown{};
    std::chrono::seconds StartDuration{}; // at this rest of the countdown the next game is prepared by itself
    AfterGame Next = AfterGame::NextGame;
    std::function<bool()> IsFull;
    std::function<bool()> IsCovered = [] { return false; }; // by something else to read
    int32_t Multiplier = 0;                                 // of the stake; 0 where it cannot rise
    TableView* Table = nullptr;                             // which the player may look at meanwhile
};

struct ResultRow {
    QString Name;
    QString UserId;
    int32_t Score = 0;
    QString WonChips; // with its sign: also lost chips
    int32_t WonExperience = 0;
    bool IsWinner = false;
    bool IsOwn = false;

    FIELDS(Name, UserId, Score, WonChips, WonExperience, IsWinner, IsOwn)
};

class ResultView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QAbstractItemModel* rows READ Rows CONSTANT)
    Q_PROPERTY(QStringList teamScores MEMBER _teamScores NOTIFY changed) // of the two upper rows and the two lower ones
    Q_PROPERTY(QString title MEMBER _title NOTIFY changed)
    Q_PROPERTY(int multiplier MEMBER _multiplier NOTIFY changed)
    Q_PROPERTY(bool hasWon MEMBER _hasWon NOTIFY changed)
    Q_PROPERTY(QString seconds MEMBER _seconds NOTIFY changed) // of the countdown; empty if none is running
    Q_PROPERTY(QString status MEMBER _status NOTIFY changed)
    Q_PROPERTY(bool hasNextGame MEMBER _hasNextGame NOTIFY changed)
    Q_PROPERTY(bool canLeave MEMBER _canLeave NOTIFY changed)
    Q_PROPERTY(bool isTournament MEMBER _isTournament NOTIFY changed)
    Q_PROPERTY(int rank MEMBER _rank NOTIFY changed) // in the league, after a won game; 0 until known
    Q_PROPERTY(int rewardsEnd MEMBER _rewardsEnd NOTIFY changed)
    Q_PROPERTY(int lastRank MEMBER _lastRank NOTIFY changed)
    Q_PROPERTY(TableView* table READ Table NOTIFY changed)
    Q_PROPERTY(bool isBrowsing MEMBER _isBrowsing NOTIFY changed) // the result is hidden to show the table

public:
    QAbstractItemModel* Rows() { return &_rows; }
    TableView* Table() const { return _table; }
    void SetGameResultInfo(const GameEnd& end);
    void SetStatus(const QString& seconds, const QString& status);
    void SetLeagueData(const LeagueUserRankingsModel& rankings);
    bool ShowingContent() const { return !_isBrowsing; }

Q_SIGNALS:
    void leavePressed();
    void newGamePressed();
    void scoreboardPressed();
    void changed();

private:
    RecordList<ResultRow> _rows;
    QStringList _teamScores;
    QString _title;
    int _multiplier = 0;
    bool _hasWon = false;
    QString _seconds;
    QString _status;
    bool _hasNextGame = true;
    bool _canLeave = true;
    bool _isTournament = false;
    int _rank = 0;
    int _rewardsEnd = 0;
    int _lastRank = 0;
    QPointer<TableView> _table;
    bool _isBrowsing = false;
};

// The result of a game. The next game comes by itself if everybody stays.
class ResultPopup : public ControllerOf<ResultView> {
public:
    explicit ResultPopup(GameEnd end) : _end(std::move(end)), _countdown(_end.Countdown) {}

    PanelName Panel() const override {
        return IsOfTournament() ? PanelName::TournamentGameResultView : PanelName::GameResultPopupPanel;
    }
    static PanelRow Row();
    static PanelRow RowOfTournament();
    void ShowStanding(const LeagueUserRankingsModel& standing);            // may come before the popup opens
    bool ShowingContent() const { return view && view->ShowingContent(); } // false while the player looks at the table

    Event<> leavePressed;
    Event<> scoreboardPressed;
    Event<std::chrono::seconds> newGamePressed; // with the rest of the break; this popup has closed

private:
    void OnViewLoaded() override;
    void RefreshLocalizedItemsOnView() override { view->SetGameResultInfo(_end); }
    bool OnBack() override;
    void Update();
    bool IsRead();
    bool IsOfTournament() const { return _end.Next == AfterGame::Replay || _end.Next == AfterGame::Nothing; }
    void PlaySound() const;
    void BeginNewGame(std::chrono::seconds rest);

    GameEnd _end;
    Countdown _countdown;
    std::optional<Countdown> _reading; // after something has covered the result
    std::optional<LeagueUserRankingsModel> _standing;
    bool _isBreakOver = false;
};
