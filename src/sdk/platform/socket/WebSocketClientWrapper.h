#pragma once

#include "sdk/platform/socket/WebSocketBase.h"

#include <QScopedPointer>
#include <QWebSocket>

// Over Qt's own. TLS is verified, and without it a socket reaches this device only. No build uses it yet: it is there
// for `TransportWebSocket`.
class WebSocketClientWrapper : public WebSocketBase {
public:
    ~WebSocketClientWrapper() override { Drop(); }

    void Connect(const QUrl& url, const QStringList& protocols = {}) override;
    void Send(const Message& message) override;
    void Close(uint16_t code = NormalClosure, const QString& reason = {}) override;
    ::ReadyState ReadyState() const override;

private:
    void Drop();
    void Receive(const Message& message);

    QScopedPointer<QWebSocket, QScopedPointerDeleteLater> _websocket;
};
