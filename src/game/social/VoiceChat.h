#pragma once

#include "sdk/core/Single.h"
#include "sdk/platform/voice/VoiceEngine.h"

#include <optional>

NAMED_ENUM(VoiceState, Off, Starting, Connecting, Connected)

// The player's voice at a table. A start of the engine belongs to the table for which it began: it ends with that
// table, and the next table waits for this end.
class VoiceChat : public Single<VoiceChat> {
public:
    explicit VoiceChat(VoiceEngine& engine);

    void Enter(const QString& name, const QString& channel);
    void Leave();
    VoiceState State() const { return _state; }
    VoiceEngine& Engine() const { return _engine; }

    Event<> loggedIn; // the channel is entered next
    Event<> stateChanged;
    Event<> failed; // the engine has not started

    // For the reports of a game.
    bool isMicrophoneMuted = false;
    int mutedPlayers = 0;

private:
    struct Wish {
        QString Name;
        QString Channel;
    };

    Task<void> Follow();
    void SetState(VoiceState state);

    VoiceEngine& _engine;
    std::optional<Wish> _wish;
    VoiceState _state = VoiceState::Off;
    bool _hasNewWish = false;
    bool _isFollowing = false;
    bool _isStarted = false; // the engine

public:
    Lifetime lifetime;
};
