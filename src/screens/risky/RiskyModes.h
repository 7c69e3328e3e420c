#pragma once

#include "game/messages/RiskyMessages.h"
#include "screens/doors/ModeEntry.h"
#include "screens/risky/RiskyLobbyController.h"

// Adds the cards of Risky and 51 to the menu, and enters their lobbies.
class RiskyModes {
public:
    explicit RiskyModes(Client& client);

private:
    template <class Entry> void Add(const RiskyLobbyMode& mode, Entry& entry);
    template <class Entry> Task<void> Enter(RiskyLobbyMode mode, Entry* entry);
    void Leave() { _client.game.Send(RiskyExitRequest()); }
    QString LockOf(const RiskyLobbyMode& mode) const;
    std::vector<LiveEventController> EventsOf(const RiskyLobbyMode& mode) const;

    Client& _client;
    RiskyInfo _info;
    ModeEntry<RiskyEnterRequest, RiskyEnterResponse> _risky{_client.game, [this] { Leave(); }};
    ModeEntry<Vorid51EnterRequest, Vorid51EnterResponse> _vorid51{_client.game, [this] { Leave(); }};

public:
    Lifetime lifetime;
};
