#pragma once

#include "game/connection/GameService.h"
#include "sdk/core/Event.h"
#include "sdk/core/Undo.h"

// Asks the server to let the player into a mode of its own. A yes that comes when he has been told already that it has
// failed is taken back, or his next "play now" would lead there; unless he has asked again meanwhile.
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

    Event<> admitted; // unasked: the player comes back to a game that still runs there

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
    int _late = 0; // answers for which nobody waits any more
    bool _isAsking = false;

public:
    Lifetime lifetime;
};
