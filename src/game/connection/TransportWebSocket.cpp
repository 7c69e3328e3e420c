#include "game/connection/TransportWebSocket.h"

#include "game/foundation/Logger.h"

TransportWebSocket::TransportWebSocket(std::unique_ptr<WebSocketBase> socket, WebSocketMode mode)
    : _socket(std::move(socket)),
      _mode(mode) {
    _socket->OnOpen.Subscribe(lifetime, [this] {
        if (_state == ConnectionState::Connecting)
            Become(ConnectionState::Connected);
    });
    _socket->OnMessage.Subscribe(lifetime, [this](const WebSocketBase::Message& message) { Receive(message); });
    _socket->OnClose.Subscribe(lifetime, [this](const WebSocketCloseEvent&) { Become(ConnectionState::Disconnected); });
    _socket->OnError.Subscribe(lifetime, [this] { Become(ConnectionState::Disconnected); });
}

bool TransportWebSocket::Connect(const QUrl& url) {
    if (_state != ConnectionState::Disconnected) {
        Logger::Warn("[TransportWebSocket]::Connect already " + NameOf(_state));
        return false;
    }
    Become(ConnectionState::Connecting);
    _socket->Connect(url);
    if (_socket->ReadyState() == ReadyState::Closed)
        Become(ConnectionState::Disconnected); // the socket refuses such an address
    return _state != ConnectionState::Disconnected;
}

void TransportWebSocket::Disconnect() {
    if (_state == ConnectionState::Disconnected || _state == ConnectionState::Disconnecting)
        return;
    const bool isOpen = _state == ConnectionState::Connected && _socket->ReadyState() == ReadyState::Open;
    Become(isOpen ? ConnectionState::Disconnecting : ConnectionState::Disconnected); // the other side confirms the end
    _socket->Close();
}

void TransportWebSocket::Send(const QByteArray& bytes) {
    if (_state != ConnectionState::Connected || _socket->ReadyState() != ReadyState::Open)
        return Logger::Warn("[TransportWebSocket]::Send Attempting to send a message while disconnected.");
    if (_mode == WebSocketMode::String)
        _socket->Send(QString::fromUtf8(bytes));
    else
        _socket->Send(bytes);
}

void TransportWebSocket::Receive(const WebSocketBase::Message& message) {
    if (_state != ConnectionState::Connected)
        return;
    const auto* text = std::get_if<QString>(&message);
    MessageReceived.Raise(text ? text->toUtf8() : std::get<QByteArray>(message));
}

void TransportWebSocket::Become(ConnectionState state) {
    if (std::exchange(_state, state) != state)
        StateChanged.Raise(state);
}
