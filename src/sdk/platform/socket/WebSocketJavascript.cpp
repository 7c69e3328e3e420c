#include "sdk/platform/socket/WebSocketJavascript.h"

#include "sdk/core/logging/Log.h"
#include "sdk/core/util/Preconditions.h"

using JavascriptLog = Log<WebSocketJavascript>;

namespace {

WebSocketBase::Message MessageOf(const JsonObject& event) {
    const auto type = event.GetOrThrow<QString>("type");
    if (type == "string")
        return event.GetOrThrow<QString>("data");
    if (type != "byte[]")
        throw std::runtime_error(("Unexpected message data type " + type).toStdString());
    const auto data = event.GetOrThrow<JsonObject>("data"); // the browser writes one: {"0":72,"1":105}
    QByteArray bytes;
    for (const JsonMember& member : data.Members()) {
        const auto* value = member.Value.As<int64_t>();
        if (!value)
            throw std::runtime_error("A byte is no number");
        bytes += static_cast<char>(*value);
    }
    return bytes;
}

WebSocketCloseEvent CloseOf(const JsonObject& event) {
    const auto code = event.GetOrThrow<uint16_t>("code"); // throws for more than 16 bits
    return {code, event.GetOrThrow<QString>("reason"), event.GetOrThrow<bool>("wasClean")};
}

} // namespace

void WebSocketJavascript::Connect(const QUrl& url, const QStringList&) {
    if (!Preconditions::True(url.isValid(), "url"))
        return;
    Drop();
    _reference =
        _bridge.RegisterPluginCallback(lifetime, [this](const PluginCallbackResult& result) { Hear(result); }, true);
    if (_reference)
        _plugin.SocketCreate(*_reference, url.toString());
}

void WebSocketJavascript::Send(const Message& message) {
    if (Preconditions::NotNull(_reference, "websocket"))
        _plugin.SocketSend(*_reference, message);
}

void WebSocketJavascript::Close(uint16_t code, const QString& reason) {
    if (Preconditions::NotNull(_reference, "websocket"))
        _plugin.SocketClose(*_reference, code, reason);
}

::ReadyState WebSocketJavascript::ReadyState() const {
    return _reference ? _plugin.SocketState(*_reference) : ReadyState::Closed;
}

void WebSocketJavascript::Drop() {
    if (!_reference)
        return;
    Close();
    _bridge.UnregisterCallback(*std::exchange(_reference, std::nullopt));
}

void WebSocketJavascript::Hear(const PluginCallbackResult& result) {
    enum EventType { Open = 1, Message, Closed, Error };

    const auto* event = result.Data.As<JsonObject>();
    if (result.HasError() || !event)
        return JavascriptLog::Error("PluginCallback {0} has an error or no data", result.CallbackId);
    const int32_t type = event->GetInt("eventType");
    try {
        switch (type) {
        case Open:
            return OnOpen.Raise();
        case Message:
            return OnMessage.Raise(MessageOf(*event));
        case Closed:
            return OnClose.Raise(CloseOf(*event));
        case Error:
            return OnError.Raise();
        default:
            JavascriptLog::Error("PluginCallback unknown event type: {0}", type);
        }
    } catch (const std::runtime_error& error) {
        JavascriptLog::Error("HandleEventType error parsing an event of type {0}: {1}", type, error.what());
    }
}
