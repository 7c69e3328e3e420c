#pragma once

#include "game/connection/GameService.h"
#include "game/messages/TournamentMessages.h"
#include "game/table/PlayerRack.h"
#include "game/table/PoolPile.h"

struct JoinTableResponse;
struct JoinSocialTableResponse;
struct PlayerJoinTableResponse;
struct PlayerLeftTableResponse;
struct AdminSendUserHandResponse;

struct TableSetup {
    GameType Mode = GameType::Basic;
    QString UserId;          // the local player's own
    int32_t TableOffset = 0; // the seat at the bottom: his own, or any that he watches from
    int32_t PlayerCount = 4;
    bool IsSpectator = false;
    Prefs* Preferences = nullptr;
    std::function<bool()> MayResume = [] { return true; }; // after it was out of step
    std::function<QString(const Player&)> NameOf = [](const Player& player) { return player.Name; };
};

// A game table as the client knows it. It hears the server, hands each message to its parts in a fixed order, and tells
// the server what the local player does. What the server says and the table cannot follow means that the two are out of
// step: nothing more is applied, the connection is closed, and the start of the resumed game sets everything right.
// When that does not help, the player leaves.
class Table : private IReferee {
public:
    Table(GameService& game, TableSetup setup, const TableViews& views = {});

    // In turn, from the bottom on.
    Rack& GetRack(int32_t place) { return *_racks.at(place); }
    StackPile& GetPile(int32_t place) { return *_piles.at(place); } // onto which that place discards
    int32_t GetPlayerCount() const { return _setup.PlayerCount; }

    // Of somebody who plays; null for one who watches.
    PlayerRack* GetPlayerRack() { return _playerRack; }
    PlayerStackPile* GetPlayerStack() { return _playerStack; }

    PoolPile& GetPool() { return _pool; }
    TileGrid& GetGrid() { return _grid; }
    const GameData& GetGameData() const { return _gameData; }
    const ModeRules& GetRules() const { return _rules; }
    int32_t GetIndicator() const { return _indicator; }
    int32_t GetRound() const { return _round; }
    const Rack* GetLastToLayDown() const { return _lastToLayDown; } // of the other players; null before the first
    int64_t GetPassword() const { return _password; }               // of a table among friends, or 0

    void Reset();                   // clears away the tiles of a game that is over
    void OnApplicationForeground(); // how long does the turn still last?
    void StopTimers();

    Event<QString> OnGameCorrupted; // with the reason, for the log

private:
    // What the player has sent with his discard, until the server confirms it.
    struct SentTurn {
        int32_t ThrownTileId = 0;
        bool HasLaidDown = false;
        bool IsLate = false; // the server has thrown a tile for him
    };

    template <class Message> void Listen(void (Table::*handler)(const Message&));
    template <class Message> void OnRefused();
    void ListenToAll();
    void Corrupt(const QString& reason);

    // Messages, in the order of a game.
    void OnJoinedTable(const JoinTableResponse& joined);
    void OnJoinedSocialTable(const JoinSocialTableResponse& joined);
    void OnJoinedTournamentTable(const TournamentJoinTableResponse& joined);
    void OnPlayerJoined(const PlayerJoinTableResponse& joined);
    void OnAiJoined(const AiJoinTableResponse& joined);
    void OnPlayerLeft(const PlayerLeftTableResponse& left);
    void OnUserInfoUpdated(const UserInfoUpdateResponse& update);
    void OnGameStarted(const GameStart& start, int32_t turnCount);
    void OnTileDrawn(const DrawTileResponse& drawn);
    void OnOpeningStarted(const StartedOpeningResponse& started);
    void OnSetOpened(const OpenSetResponse& opened);
    void OnTileJoined(const JoinTileResponse& joined);
    void OnSetSplit(const SplitTileSetResponse& split);
    void OnTileThrown(const ThrowTileResponse& thrown);
    void OnPenalty(const PlayerPenaltyResponse& penalty);
    void OnTurnTime(const TurnTimeResponse& time);
    void OnTimedOut(const TurnTimeOutResponse& timeOut);
    void OnRoundOver(const RoundOverResponse&) { EndTurns(); }
    void OnGameResult(const GameResultResponse&) { EndTurns(); }
    void OnTournamentResult(const TournamentGameResultResponse&) { EndTurns(); }
    void OnHandRequested(const AdminSendUserHandResponse& request);

    // The local player's moves.
    void OnTileDrawn(DrawFrom from) override;
    void OnStartedOpening() override;
    void OnTileThrown(const TilePtr& tile, const std::vector<GridCommand>& turn) override;
    void OnInvalidHandOpened(PenaltyReason reason, const TilePtr& tile) override;
    void OnTurnTimeOut() override;

    void SetGameData(const GameData& gameData, const std::vector<Player>& players);
    void Seat(const Player& player);
    void EndTurns();
    void Resume(const GameStart& start);
    void FillGrid(const GameStart& start);
    void DealTo(PlayerRack& rack, const GameStart& start, int32_t turnCount);
    void ResumeTurn(PlayerRack& rack, const GameStart& start);
    void FollowThrow(PlayerRack& rack, const ThrowTileResponse& thrown);
    void FollowThrow(Rack& rack, const ThrowTileResponse& thrown);
    void TellOpening(Rack& rack, int32_t openNumber);

    Rack* FindRack(const QString& userId);
    Rack* FindSeat(int32_t seat);
    bool IsLocal(const Rack* rack) const { return rack && rack == _playerRack; }
    TileSetPtr MakeSet(const std::vector<int32_t>& tileIds) const;

    GameService& _game;
    TableSetup _setup;
    const ModeRules& _rules;
    INotificationAlert& _alert;
    TileGrid _grid;
    PoolPile _pool;
    std::vector<std::unique_ptr<Rack>> _racks;
    std::vector<std::unique_ptr<StackPile>> _piles;
    PlayerRack* _playerRack = nullptr;
    PlayerStackPile* _playerStack = nullptr;

    GameData _gameData;
    int64_t _password = 0;
    int32_t _indicator = 0;
    int32_t _round = 0;
    const Rack* _lastToLayDown = nullptr;
    std::optional<SentTurn> _sentTurn;
    bool _isForcedToThrow = false; // the server has discarded for the player
    bool _isCorrupted = false;

public:
    Lifetime lifetime;
};
