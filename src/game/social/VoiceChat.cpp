#include "game/social/VoiceChat.h"

#include "game/foundation/Logger.h"

VoiceChat::VoiceChat(VoiceEngine& engine) : _engine(engine) {
    engine.joined.Subscribe(lifetime, [this] {
        if (_state == VoiceState::Connecting)
            SetState(VoiceState::Connected);
    });
}

void VoiceChat::SetState(VoiceState state) {
    Logger::Info("[VoiceChat]::SetState " + NameOf(state));
    _state = state;
    stateChanged.Raise();
}

void VoiceChat::Enter(const QString& name, const QString& channel) {
    _wish = Wish{name, channel};
    _hasNewWish = true;
    SetState(VoiceState::Starting);
    Follow();
}

void VoiceChat::Leave() {
    if (!_wish)
        return;
    _wish.reset();
    _hasNewWish = true;
    mutedPlayers = 0;
    SetState(VoiceState::Off);
    Follow();
}

// Brings the engine to the wished state, one step after the other, even if the wish changes meanwhile.
Task<void> VoiceChat::Follow() {
    if (std::exchange(_isFollowing, true))
        co_return;
    while (std::exchange(_hasNewWish, false)) {
        if (std::exchange(_isStarted, false))
            co_await _engine.Stop();
        if (!_wish)
            continue;
        const Wish wish = *_wish;
        _isStarted = co_await _engine.Start(wish.Name);
        if (_hasNewWish)
            continue;
        if (!_isStarted) {
            Logger::Warn("[VoiceChat]::Follow the engine does not start");
            _wish.reset();
            SetState(VoiceState::Off);
            failed.Raise();
            continue;
        }
        SetState(VoiceState::Connecting);
        loggedIn.Raise();
        if (!_hasNewWish)
            _engine.Join(wish.Channel);
    }
    _isFollowing = false;
}
