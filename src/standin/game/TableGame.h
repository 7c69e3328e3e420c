#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/Timer.h"
#include "standin/Settings.h"
#include "standin/game/TablePurse.h"

#include <QDateTime>

// The games at a table of the server, one after another: who begins, the rounds, the clock of a turn, and how it ends.
// The `Round` judges the moves.
class TableGame {
public:
    TableGame(const TableOptions& options, TableCompany& company, const StandinSettings& settings,
              std::mt19937& random);

    void Begin();
    bool IsPlaying() const { return _isPlaying; } // the stakes are in
    void EndAs(std::vector<bool> isWinner);       // at once: whose seats have won. Without any it is a draw
    void CountPlayTime();                         // until now, of those who are there
    void Clear() { _round.reset(); }              // the players have read the result

    const Round* GetRound() const { return _round ? &*_round : nullptr; } // the last one, until the game is cleared
    int32_t RoundNumber() const { return _roundNumber; }
    std::chrono::milliseconds StartTime() const; // from the last player who sits down to the first tile
    std::chrono::milliseconds Break() const;     // until the next game

    bool Handle(Session& session, const Envelope& request); // false if the request is none for a game
    void TellCourse(Session& session, int32_t place); // to a player who comes back; below 0 to somebody who looks on
    void OnReplaced(const TableSeat& seat);           // by a computer player

    Event<std::vector<Account*>> begun; // by these players
    Event<> roundBegun;
    Event<std::vector<GameResultPlayer>> decided; // its players are told afterwards
    Event<bool> ended;                            // and whether it was a draw, which is played again
    Event<int32_t> abandoned;                     // the seat of a player who has let too many turns pass

    TablePurse purse;

private:
    bool TryToBid(TableSeat& seat, int32_t tickets);
    void LetCompanionsBid();
    void ChooseStarter();
    void BeginRound();
    void TellStart(Session& session, int32_t place, bool isResume);
    GameStartResponse StartFor(int32_t place) const;
    void AddCourse(GameStartResponse& start, int32_t place) const;

    TableSeat& SeatOnTurn() { return _company.seats[_round->Turn()]; }
    std::chrono::milliseconds TurnRest() const;
    void BeginTurn();
    void PlayComputer();
    void ForceTurn();
    void OnDraw(Session& session, const DrawTileRequest& request);
    void TellDraw(DrawFrom from, int32_t tileId);
    void OnOpeningStarted();
    bool OnTurnEnded(const std::vector<Envelope>& moves);
    void TellMoves(const std::vector<Envelope>& moves, const QString& userId);
    void OnPenaltyAsked(TableSeat& seat, PenaltyReason reason);
    void TellPenalty(const Penalty& penalty);
    void TellTurnTime(Session& session);
    static void Refuse(Session& session, const char* why);

    RoundOverResponse CountRound();
    void EndRound();
    std::vector<bool> Winners() const;
    bool IsDraw(const std::vector<bool>& isWinner) const;
    void End(const RoundOverResponse& lastRound, std::vector<bool> isWinner);

    const TableOptions& _options;
    TableCompany& _company;
    const StandinSettings& _settings;
    std::mt19937& _random;

    bool _isPlaying = false;
    std::optional<Round> _round;
    int32_t _roundNumber = 0;
    int32_t _starter = 0;
    std::optional<GameStartBid> _firstPlayer;
    std::vector<std::vector<PlayerScore>> _scores;
    std::chrono::milliseconds _countedAt{};
    std::chrono::milliseconds _turnBegin{};
    std::chrono::milliseconds _turnLength{};
    Timer _next;

    // The client knows a hand again by the game's id, also in the next run: no id comes twice.
    static inline int64_t _lastGameId = QDateTime::currentMSecsSinceEpoch();
};
