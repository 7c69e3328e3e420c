#include "sdk/platform/socket/WebSocketClientWrapper.h"

#include "sdk/core/logging/Log.h"
#include "sdk/core/util/Preconditions.h"
#include "sdk/platform/http/WebClient.h"

#include <QWebSocketHandshakeOptions>

using WrapperLog = Log<WebSocketClientWrapper>;

namespace {

constexpr quint64 longestMessage = 16 << 20;

} // namespace

void WebSocketClientWrapper::Connect(const QUrl& url, const QStringList& protocols) {
    if (!Preconditions::True(url.scheme() == "wss" || (url.scheme() == "ws" && WebClient::IsLoopback(url)), "url"))
        return;
    WrapperLog::Trace("Connect url {0}", url);
    Drop();
    _websocket.reset(new QWebSocket);
    QWebSocket* socket = _websocket.get();
    socket->setMaxAllowedIncomingMessageSize(longestMessage);
    QObject::connect(socket, &QWebSocket::connected, socket, [this] { OnOpen.Raise(); });
    QObject::connect(socket, &QWebSocket::textMessageReceived, socket, [this](const QString& text) { Receive(text); });
    QObject::connect(socket, &QWebSocket::binaryMessageReceived, socket,
                     [this](const QByteArray& bytes) { Receive(bytes); });
    QObject::connect(socket, &QWebSocket::disconnected, socket, [this, socket] {
        const bool wasClean = socket->error() == QAbstractSocket::UnknownSocketError; // Qt's word for none
        WrapperLog::Trace("OnCloseHandler - {0}, {1}, {2}", static_cast<int>(socket->closeCode()),
                          socket->closeReason(), wasClean);
        OnClose.Raise({static_cast<uint16_t>(socket->closeCode()), socket->closeReason(), wasClean});
    });
    QObject::connect(socket, qOverload<QAbstractSocket::SocketError>(&QWebSocket::error), socket, [this, socket] {
        WrapperLog::Trace("OnErrorHandler - {0}", socket->errorString());
        OnError.Raise();
    });
    QWebSocketHandshakeOptions options;
    options.setSubprotocols(protocols);
    socket->open(url, options);
}

void WebSocketClientWrapper::Send(const Message& message) {
    if (!Preconditions::NotNull(_websocket, "websocket"))
        return;
    if (const auto* text = std::get_if<QString>(&message))
        _websocket->sendTextMessage(*text);
    else
        _websocket->sendBinaryMessage(std::get<QByteArray>(message));
}

void WebSocketClientWrapper::Close(uint16_t code, const QString& reason) {
    if (Preconditions::NotNull(_websocket, "websocket"))
        _websocket->close(static_cast<QWebSocketProtocol::CloseCode>(code), reason);
}

::ReadyState WebSocketClientWrapper::ReadyState() const {
    switch (_websocket ? _websocket->state() : QAbstractSocket::UnconnectedState) {
    case QAbstractSocket::ConnectedState:
        return ReadyState::Open;
    case QAbstractSocket::ClosingState:
        return ReadyState::Closing;
    case QAbstractSocket::UnconnectedState:
        return ReadyState::Closed;
    default:
        return ReadyState::Connecting;
    }
}

void WebSocketClientWrapper::Drop() {
    if (!_websocket)
        return;
    _websocket->disconnect();
    _websocket->close();
    _websocket.reset();
}

void WebSocketClientWrapper::Receive(const Message& message) { OnMessage.Raise(message); }
