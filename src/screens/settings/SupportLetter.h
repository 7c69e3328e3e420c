#pragma once

#include "game/Client.h"

// A letter to support. It is kept until it has arrived: the form may close while the player is writing, because the
// player's turn has come, and a letter may be lost on its way.
class SupportLetter {
public:
    explicit SupportLetter(Client& client);

    Task<void> Send(QByteArray screenshot); // and tells the player whether it has arrived

    QString email;
    QString message;

private:
    Client& _client;

public:
    Lifetime lifetime;
};
