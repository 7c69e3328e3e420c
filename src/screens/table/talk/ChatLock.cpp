#include "screens/table/talk/ChatLock.h"

#include "game/connection/GameService.h"
#include "game/messages/TableMessages.h"
#include "game/messages/TournamentMessages.h"
#include "game/social/SocialPackageManager.h"

ChatLock::ChatLock(Client& client) : _client(client) {
    const auto onStart = [this](const auto&) {
        _isPlaying = true;
        Open();
    };
    const auto onResult = [this](const auto&) {
        _isPlaying = false;
        Open();
        Begin();
    };
    client.game.On<GameStartResponse>(lifetime, onStart);
    client.game.On<TournamentGameStartResponse>(lifetime, onStart);
    client.game.On<GameResultResponse>(lifetime, onResult);
    client.game.On<TournamentGameResultResponse>(lifetime, onResult);
    client.package.OnPurchaseCompletedEvent.Subscribe(lifetime, [this](SocialPackageConvertType) { Open(); });
    client.package.OnExpiredEvent.Subscribe(lifetime, [this] {
        if (!_isPlaying)
            Begin();
    });
    Begin();
}

void ChatLock::Begin() {
    const SocialPackageInfo package = _client.package.PackageInfo();
    const std::chrono::seconds rest(package.in_game_chat_restriction_timer_in_seconds);
    if (!package.in_game_chat_restriction_enabled || rest <= 0s || _client.package.IsUserSocialPackageActive())
        return;
    _end.Start(rest, [this] {
        _isLocked = true;
        changed.Raise();
        timeIsUp.Raise();
    });
}

void ChatLock::Open() {
    _end.Cancel();
    _isLocked = false;
    changed.Raise();
}
