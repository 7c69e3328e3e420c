#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/NamedEnum.h"

#include <QStringList>
#include <QUrl>

#include <variant>

NAMED_ENUM(ReadyState, Connecting, Open, Closing, Closed)

struct WebSocketCloseEvent {
    uint16_t Code = 0;
    QString Reason;
    bool WasClean = false;
};

// A WebSocket, whatever carries it. It can be connected again; the connection before is then closed.
class WebSocketBase {
public:
    using Message = std::variant<QString, QByteArray>;

    static constexpr uint16_t NormalClosure = 1000;

    WebSocketBase() = default;
    WebSocketBase(const WebSocketBase&) = delete;
    WebSocketBase& operator=(const WebSocketBase&) = delete;
    virtual ~WebSocketBase() = default;

    virtual void Connect(const QUrl& url, const QStringList& protocols = {}) = 0;
    virtual void Send(const Message& message) = 0;
    virtual void Close(uint16_t code = NormalClosure, const QString& reason = {}) = 0;
    virtual ::ReadyState ReadyState() const = 0;

    Event<> OnOpen;
    Event<Message> OnMessage;
    Event<WebSocketCloseEvent> OnClose;
    Event<> OnError;
};
