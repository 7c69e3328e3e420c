#pragma once

#include "game/messages/TableRecords.h"
#include "game/table/Tile.h"
#include "game/table/TurnTimer.h"
#include "sdk/core/Saturated.h"

class StackPile;

// A seat and the hand behind it. Of the others' hands nobody knows the tiles; the local player's is a `PlayerRack`.
class Rack : private ITimerListener {
public:
    explicit Rack(int32_t index) : _index(index), _timer(*this) {}
    Rack(const Rack&) = delete;
    Rack& operator=(const Rack&) = delete;
    ~Rack() override = default;

    int32_t Index() const { return _index; }
    const QString& UserId() const { return _player.UserId; }
    const Player& GetPlayer() const { return _player; }
    const QString& PlayerName() const { return _playerName; } // as the local player sees it
    void SetPlayer(const Player& player, const QString& name);
    void OnPlayerLeft() { _player = {}; }
    void OnUserInfoUpdated(int64_t chips, int64_t tickets, int32_t level);

    // Asked by the piles. A hand that refuses may say why.
    virtual bool CanDraw() { return _canDraw; }
    virtual void PushTile(const TilePtr& tile, bool /* from the left pile */) { _takenTiles.push_back(tile); }
    virtual bool TryToPullTile(const TilePtr& tile);

    virtual void OnTurnStarted();
    virtual void OnTurnEnded() { _canDraw = false; }

    // What the others have seen this player take since the player's last turn began.
    const std::vector<TilePtr>& GetTakenTiles() const { return _takenTiles; }

    void SetStackPile(StackPile& pile) { _stackPile = &pile; } // onto which it discards
    void PushToStackPile(const TilePtr& tile);
    TilePtr PullFromStackPile();

    int32_t GetPenalty() const { return _penalty; }
    void AddPenalty(int32_t added) { _penalty = Saturated::Sum(_penalty, added); }
    int32_t GetPlayerScore() const { return _playerScore; } // what the first opening was worth, or -1
    void OnPlayerScoreChanged(int32_t score) { _playerScore = score; }

    TurnTimer& Timer() { return _timer; }

    virtual void Reset();

protected:
    bool _canDraw = false;

private:
    int32_t _index;
    TurnTimer _timer;
    Player _player; // without a user id while the seat is free
    QString _playerName;
    std::vector<TilePtr> _takenTiles;
    StackPile* _stackPile = nullptr;
    int32_t _penalty = 0;
    int32_t _playerScore = -1;
};
