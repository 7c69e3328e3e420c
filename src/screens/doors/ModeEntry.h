#pragma once

#include "game/connection/GameService.h"
#include "sdk/core/Event.h"
#include "sdk/core/Undo.h"

// Asks the server to let the player into a mode of its own. A "yes" after the time-out, when the player has already
// read that it failed, is taken back: else the next "play now" would lead into that mode. Not so if a new request is
// under way.
template <class Request, class Answer> class ModeEntry {
public:
    ModeEntry(GameService& game, std::function<void()> leave) : _game(game), _leave(std::move(leave)) {
        game.On<Answer>(lifetime, [this](const Answer& answer) { Hear(answer.Success()); });
    }

    Task<Answer> Ask(Request request, std::chrono::milliseconds longest = 20s) {
        _isAsking = true;
        const Undo asked([this] { _isAsking = false; });
        co_return co_await _game.Ask<Answer>(request, longest);
    }

    Event<> admitted; // without a request: the player comes back to a game that still runs in that mode

private:
    void Hear(bool isAdmitted) {
        if (!isAdmitted || _isAsking)
            return;
        if (_game.IsTellingLate())
            _leave();
        else
            admitted.Raise();
    }

    GameService& _game;
    std::function<void()> _leave;
    bool _isAsking = false;

public:
    Lifetime lifetime;
};
