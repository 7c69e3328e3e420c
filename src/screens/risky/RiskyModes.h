#pragma once

#include "screens/risky/RiskyLobbyController.h"

// The cards of Risky and 51, and the ways into their lobbies.
class RiskyModes {
public:
    explicit RiskyModes(Client& client);

private:
    template <class Request, class Answer> void Add(const RiskyLobbyMode& mode);
    template <class Request, class Answer> Task<void> Enter(RiskyLobbyMode mode);
    QString LockOf(const RiskyLobbyMode& mode) const;
    std::vector<LiveEventController> EventsOf(const RiskyLobbyMode& mode) const;

    Client& _client;
    RiskyInfo _info;
    bool _isEntering = false;

public:
    Lifetime lifetime;
};
