#pragma once

#include "game/Client.h"

// What the player writes to support. It is kept until it has arrived: the form may close while he writes, because his
// turn has come, and a letter may be lost on its way.
class SupportLetter {
public:
    explicit SupportLetter(Client& client);

    Task<void> Send(QByteArray screenshot); // and tells the player what has become of it

    QString email;
    QString message;

private:
    Client& _client;

public:
    Lifetime lifetime;
};
