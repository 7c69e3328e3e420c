#pragma once

#include "sdk/core/Event.h"

#include <QLocalServer>

// Who starts the game with a link while it runs already sees the one that runs follow it.
class LinkHandover {
public:
    LinkHandover(); // of the game that runs; a second one without a link leaves the place to it

    static bool Give(const QString& link); // false if no game runs

    Event<QString> received;

private:
    void Read();

    QLocalServer _server;
};
