#include "game/table/Rack.h"

#include "game/table/StackPile.h"

void Rack::SetPlayer(const Player& player, const QString& name) {
    _userId = player.UserId;
    _playerName = name;
    _view.OnPlayerJoined(player);
}

void Rack::OnPlayerLeft() {
    _userId.clear();
    _view.OnPlayerLeft();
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
