#include "game/social/VoiceChat.h"

#include "game/foundation/Logger.h"
#include "sdk/core/tasks/TaskUtil.h"

namespace {

constexpr auto longestStep = 20s; // for a start or a stop, or voices would be off until the game is started again

} // namespace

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
    while (_hasNewWish) {
        if (std::exchange(_isStarted, false))
            co_await WithTimeout(*this, _engine.Stop(), longestStep);
        _hasNewWish = false; // the latest one counts
        if (!_wish)
            continue;
        const Wish wish = *_wish;
        const auto isStarted = co_await WithTimeout(*this, _engine.Start(wish.Name), longestStep);
        _isStarted = isStarted.value_or(true); // it may still start, so it is stopped
        if (_hasNewWish)
            continue;
        if (!isStarted.value_or(false)) {
            Logger::Warn("[VoiceChat]::Follow the engine does not start");
            _wish.reset();
            _hasNewWish = true;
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
