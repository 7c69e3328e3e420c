#include "game/table/AnyGame.h"

#include "game/messages/TournamentMessages.h"

void AnyGame::OnStart(GameService& game, const Lifetime& owner, const std::function<void(const GameStart&)>& handler) {
    game.On<GameStartResponse>(owner, handler);
    game.On<TournamentGameStartResponse>(owner, handler);
}

void AnyGame::OnEnd(GameService& game, const Lifetime& owner, const std::function<void()>& handler) {
    game.On<GameResultResponse>(owner, [handler](const GameResultResponse&) { handler(); });
    game.On<TournamentGameResultResponse>(owner, [handler](const TournamentGameResultResponse&) { handler(); });
}
