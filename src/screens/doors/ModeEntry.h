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
        game.OnLost.Subscribe(lifetime, [this] { _late = 0; });
    }

    Task<Answer> Ask(Request request, std::chrono::milliseconds longest = 20s) {
        _isAsking = true;
        const Undo asked([this] { _isAsking = false; });
        const Answer answer = co_await _game.Ask<Answer>(request, longest);
        if (answer.ErrorCode == static_cast<int32_t>(AskError::TimedOut))
            ++_late;
        co_return answer;
    }

    Event<> admitted; // without a request: the player comes back to a game that still runs in that mode

private:
    void Hear(bool isAdmitted) {
        const bool isLate = _late > 0;
        if (isLate)
            --_late;
        if (!isAdmitted || _isAsking)
            return;
        if (isLate)
            _leave();
        else
            admitted.Raise();
    }

    GameService& _game;
    std::function<void()> _leave;
    int _late = 0; // answers that may still come after a time-out
    bool _isAsking = false;

public:
    Lifetime lifetime;
};
