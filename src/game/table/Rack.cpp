#include "game/table/Rack.h"

#include "game/table/StackPile.h"

void Rack::SetPlayer(const Player& player, const QString& name) {
    _player = player;
    _playerName = name;
    _view.OnPlayerJoined(player);
}

void Rack::OnPlayerLeft() {
    _player = {};
    _view.OnPlayerLeft();
}

void Rack::OnUserInfoUpdated(int64_t chips, int64_t tickets, int32_t level) {
    _player.Chips = chips;
    _player.Tickets = tickets;
    _player.Level = level;
    _view.OnUserInfoUpdated(chips, tickets, level);
}

void Rack::PushToStackPile(const TilePtr& tile) {
    _stackPile->Push(tile);
    _view.OnTilePushedToStackPile(tile);
    _view.OnTimerEnded();
}

void Rack::AddPenalty(int32_t added) {
    _penalty += added;
    _view.OnPenaltyUpdated(_penalty);
}

void Rack::OnPlayerScoreChanged(int32_t score) {
    _playerScore = score;
    _view.OnPlayerScoreUpdated(score);
}

void Rack::Reset() {
    _penalty = 0;
    _playerScore = -1;
    _canDraw = false;
    _timer.Stop();
    _view.Reset();
}
