#pragma once

#include "game/connection/MessageSocket.h"

#include <QTcpServer>
#include <QTcpSocket>

#include <map>

// Nobody listens there while it lives, no other test either.
struct ClosedPort {
    ClosedPort() { _socket.bind(QHostAddress::LocalHost, 0, QTcpSocket::DontShareAddress); }
    int32_t Port() const { return _socket.localPort(); }

private:
    QTcpSocket _socket;
};

// A game server that says just what a test tells it to.
class OneServer {
public:
    using Answer = std::function<std::vector<Envelope>(const Envelope& request)>;

    OneServer() {
        QObject::connect(&_listener, &QTcpServer::newConnection, &_listener, [this] {
            peer = std::make_unique<MessageSocket>(_listener.nextPendingConnection());
            peer->received.Subscribe(_lifetime, [this](const Envelope& request) {
                requests.push_back(request.Code);
                if (answer) {
                    for (const Envelope& each : answer(request))
                        peer->Send(each);
                }
            });
        });
        _listener.listen(QHostAddress::LocalHost);
    }

    int32_t Port() const { return _listener.serverPort(); }

    template <class Message> void Tell(const Message& message) { peer->Send(Envelope::Of(message)); }

    Answer answer;
    std::vector<int32_t> requests;
    std::unique_ptr<MessageSocket> peer;

private:
    QTcpServer _listener;
    Lifetime _lifetime;
};
