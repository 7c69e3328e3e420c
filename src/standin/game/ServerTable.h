#pragma once

#include "game/messages/FriendMessages.h"
#include "game/messages/TableMessages.h"
#include "game/messages/TournamentMessages.h"
#include "sdk/core/Event.h"
#include "sdk/core/Timer.h"
#include "sdk/core/Undo.h"
#include "standin/Settings.h"
#include "standin/game/Round.h"
#include "standin/game/Session.h"

#include <QDateTime>

struct TableOptions {
    GameType Mode = GameType::Basic;
    int64_t RoomId = 1;
    int64_t Bet = 1000;
    bool Help = false;
    bool Inc = false;
    bool Team = false;
    int32_t MaxRound = 1;
    bool VoiceChat = false;
    int32_t PlayerCount = 4;
    int32_t CommissionRate = 0; // per cent
    int64_t Password = 0;
    int64_t OwnerId = 0;
    bool IsHouse = false; // companions wait there for people
    std::vector<int32_t> Bids{JudgeRules::BidsToBegin.begin(), JudgeRules::BidsToBegin.end()}; // tickets

    bool IsGift() const { return Mode == GameType::Basic && RoomId == BaseRoom::WatchAndPlayId; } // of a video
};

// How the balances change once all have paid their stake. The tiles of the Risky modes multiply it: then the losers pay
// the rest, but never more than they have. The winners share all of that but what the table keeps, in per cent.
std::vector<int64_t> SharePot(const std::vector<bool>& isWinner, const std::vector<int64_t>& chips, int64_t stake,
                              int64_t multiplier, int32_t tableShare);

// A table of the server: who sits there, the rounds of a game, the clock of a turn.
class ServerTable {
public:
    ServerTable(int64_t id, const TableOptions& options, AccountStore& accounts, const StandinSettings& settings,
                std::mt19937& random);

    int64_t Id() const { return _id; }
    const TableOptions& Options() const { return _options; }
    TableStatus Status() const;
    bool HasFreeSeat() const;
    bool IsAbandoned() const; // no person is left, nor anybody who may come back
    const Round* GetRound() const { return _round ? &*_round : nullptr; }

    bool Join(Session& session, int32_t seat); // any seat if it is below 0
    void Watch(Session& session);
    void Leave(Session& session, LeaveTableReason reason);
    bool IsPlaying(const Session& session) const; // in a running game, whose stakes are in
    bool Resume(Session& session);                // the player comes back after a lost connection
    void OnDisconnected(Session& session);

    void InviteCompanion(Account* companion = nullptr); // anybody of them, if none is named
    void SetOnlooker(Account* companion);               // who only looks on and is never sent away
    bool IsByOwner() const;                             // the last seats go to whom a person lets in
    void Wander();                                      // companions come and go while no person is there
    InvitationIncomingResponse ToInvitation() const;

    // The players whose stakes are in.
    std::function<void(const std::vector<Account*>& players)> gameStarted = [](const auto&) {};
    // How a game has ended, before its players are told.
    std::function<void(const std::vector<GameResultPlayer>& players)> gameOver = [](const auto&) {};

    bool Handle(Session& session, const Envelope& request); // false if the request is none for a table

    // Decides the running game: whose seats have won. Without any it is a draw.
    void EndAs(std::vector<bool> isWinner);

    Event<> roundStarted;

    // A gift lies beside the receiver's seat. A permanent one gives way to a permanent one only.
    void GiveGift(const Account& giver, int32_t giftId, const std::vector<QString>& receivers, bool isPermanent);

    template <class Message> void TellAll(const Message& message) {
        for (Seat& seat : _seats) {
            if (seat.session)
                seat.session->Tell(message);
        }
        for (Session* watcher : _watchers)
            watcher->Tell(message);
    }

private:
    enum class Phase { Waiting, Starting, Playing, Break };

    struct Seat {
        Player player;
        Account* account = nullptr;
        Session* session = nullptr;
        bool isComputer = false; // plays by itself
        int32_t missedTurns = 0;
        int64_t total = 0;
        bool hasStartedOpening = false; // in the player's last turn
        bool isPunished = false;
        int32_t bid = 0; // tickets, to begin
        Undo taken;      // of the account

        bool IsFree() const { return player.UserId.isEmpty(); }
    };

    void TellJoined(Session& session);
    GameData ToGameData() const;
    std::vector<Player> Players() const;
    Seat* FindSeat(const Session& session);
    int32_t IndexOf(const Seat& seat) const { return static_cast<int32_t>(&seat - _seats.data()); }
    void Occupy(Seat& seat, Account& account, Session* session);
    void Replace(Seat& seat); // by a computer player, while a game runs
    void Free(Seat& seat);
    void StopWatching(Session& session);
    void CheckStart();

    void StartGame();
    void ChooseStarter();
    void LetCompanionsBid();
    bool TryToBid(Seat& seat, int32_t tickets);
    void StartRound();
    void TellStart(Seat& seat, bool isResume);
    GameStartResponse StartFor(int32_t place) const;
    void AddCourse(GameStartResponse& start, int32_t place) const;
    void BeginTurn();
    void PlayComputer();
    void ForceTurn();
    void EndRound();
    RoundOverResponse CountRound();
    std::vector<bool> Winners() const;
    void EndGame(const RoundOverResponse& lastRound, std::vector<bool> isWinner);
    bool IsDraw(const std::vector<bool>& isWinner) const;
    void SendAllOff();
    std::chrono::milliseconds GameBreak() const;
    std::chrono::milliseconds StartTime() const;
    void PayOut(const std::vector<bool>& isWinner, const RoundOverResponse& lastRound);
    int64_t Settle(Account& account, bool isWinner, int64_t change) const;
    void CountLoss(Account& account) const;
    void TellUpdate(const Account& account, const UserInfoUpdateResponse& update);
    TournamentGameResultPlayer TournamentResultOf(const Seat& seat, bool isWinner) const;
    void TellBalance(Seat& seat, int64_t before, int32_t reason, int64_t levelReward);

    bool HandleMove(Session& session, const Envelope& request);
    bool HandleWord(Session& session, const Envelope& request);
    bool HandleModerator(Session& session, const Envelope& request);
    void ShowHand(Session& moderator, int64_t position);
    void OnDraw(Session& session, const DrawTileRequest& request);
    void OnOpeningStarted();
    bool OnTurnEnded(const std::vector<Envelope>& moves);
    void OnPenaltyAsked(Seat& seat, PenaltyReason reason);
    void OnTurnTimeAsked(Session& session);
    void TellDraw(DrawFrom from, int32_t tileId);
    void TellPenalty(const Penalty& penalty);
    void Refuse(Session& session, const char* why);
    std::chrono::milliseconds TurnRest() const;

    int64_t _id;
    TableOptions _options;
    AccountStore& _accounts;
    const StandinSettings& _settings;
    std::mt19937& _random;
    std::vector<Seat> _seats;
    std::vector<Session*> _watchers;
    Account* _onlooker = nullptr;
    Undo _onlookerTaken;
    Phase _phase = Phase::Waiting;
    std::optional<Round> _round;
    int32_t _roundNumber = 0;
    bool _isReplay = false; // after a draw
    int32_t _starter = 0;
    std::optional<GameStartBid> _firstPlayer;
    std::vector<std::vector<PlayerScore>> _scores;
    std::chrono::milliseconds _turnBegin{};
    std::chrono::milliseconds _turnLength{};
    Session* _moderator = nullptr;
    Timer _next;

    // The client knows a hand again by the game's id, also in the next run: no id comes twice.
    static inline int64_t _lastGameId = QDateTime::currentMSecsSinceEpoch();

public:
    Lifetime lifetime;
};
