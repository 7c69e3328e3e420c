#pragma once

#include "game/connection/Connection.h"
#include "sdk/platform/socket/WebSocketBase.h"

// How the bytes travel: as they are, or as a text.
NAMED_ENUM(WebSocketMode, Byte, String)

// The same stream of bytes over a WebSocket, for a build without TCP such as a browser's. `MsgPackParser` cuts it into
// messages. No build here uses it; one for browsers will.
class TransportWebSocket {
public:
    explicit TransportWebSocket(std::unique_ptr<WebSocketBase> socket, WebSocketMode mode = WebSocketMode::Byte);

    bool Connect(const QUrl& url); // false if it does not even begin
    void Disconnect();
    void Send(const QByteArray& bytes);

    ConnectionState State() const { return _state; }

    Event<ConnectionState> StateChanged;
    Event<QByteArray> MessageReceived; // whatever has come, whole messages or not

private:
    void Become(ConnectionState state);
    void Receive(const WebSocketBase::Message& message);

    const std::unique_ptr<WebSocketBase> _socket;
    const WebSocketMode _mode;
    ConnectionState _state = ConnectionState::Disconnected;

public:
    Lifetime lifetime;
};
