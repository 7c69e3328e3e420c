#pragma once

#include "sdk/platform/bridge/PluginCallbackBridge.h"
#include "sdk/platform/socket/WebSocketBase.h"

// The sockets of a browser, each under the id of its callback. Only a build for browsers has them.
struct WebSocketPlugin {
    std::function<void(const QString& reference, const QString& url)> SocketCreate;
    std::function<void(const QString& reference, const WebSocketBase::Message& message)> SocketSend;
    std::function<void(const QString& reference, uint16_t code, const QString& reason)> SocketClose;
    std::function<ReadyState(const QString& reference)> SocketState;
};

// Over the browser's own, which tells what happens through the bridge.
class WebSocketJavascript : public WebSocketBase {
public:
    WebSocketJavascript(PluginCallbackBridge& bridge, WebSocketPlugin plugin)
        : _bridge(bridge),
          _plugin(std::move(plugin)) {}
    ~WebSocketJavascript() override { Drop(); }

    void Connect(const QUrl& url, const QStringList& protocols = {}) override; // a browser takes no protocols
    void Send(const Message& message) override;
    void Close(uint16_t code = NormalClosure, const QString& reason = {}) override;
    ::ReadyState ReadyState() const override;

private:
    void Drop();
    void Hear(const PluginCallbackResult& result);

    PluginCallbackBridge& _bridge;
    const WebSocketPlugin _plugin;
    std::optional<QString> _reference;

public:
    Lifetime lifetime;
};
