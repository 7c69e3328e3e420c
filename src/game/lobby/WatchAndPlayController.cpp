#include "game/lobby/WatchAndPlayController.h"

#include "game/player/CurrentUser.h"

WatchAndPlayController::WatchAndPlayController(LoginEvents& login, const CurrentUser& user) : _user(user) {
    login.loggedIn.Subscribe(lifetime, [this](const LoginResponse& answer) {
        if (answer.WatchAndPlayRoom.RemainingPlayCount < PlaysLeft())
            _isGameDue = false; // it has begun while the player was away
        _room = answer.WatchAndPlayRoom;
        _totalPlayCount = 0;
    });
    login.loggedOut.Subscribe(lifetime, [this] {
        _room = {};
        _totalPlayCount = 0;
        _isGameDue = false;
    });
}

void WatchAndPlayController::OnRoundStarted(bool isNewGame) {
    _isGameDue = false;
    _totalPlayCount += isNewGame;
}

bool WatchAndPlayController::IsWatchAndPlayActive() const {
    const int64_t chips = _user.Unprocessed().Chips;
    return _room.Active && _totalPlayCount < _room.RemainingPlayCount && chips >= _room.Rules.EntranceMinChips
           && chips <= _room.Rules.ButtonVisibilityThreshold;
}
