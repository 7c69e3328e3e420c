#pragma once

#include "game/connection/GameService.h"
#include "game/messages/GameMessages.h"

// A game at any table. The server tells its begin and its end by other messages in a tournament than elsewhere; who
// wants nothing that only one of them carries listens here:
//
//     AnyGame::OnStart(client.game, lifetime, [this](const GameStart& start) { … });
//     AnyGame::OnEnd(client.game, lifetime, [this] { … });
struct AnyGame {
    static void OnStart(GameService& game, const Lifetime& owner, const std::function<void(const GameStart&)>& handler);
    static void OnEnd(GameService& game, const Lifetime& owner, const std::function<void()>& handler);
};
