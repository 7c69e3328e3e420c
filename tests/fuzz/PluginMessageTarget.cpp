#include "fuzz/FuzzTarget.h"
#include "sdk/platform/socket/WebSocketJavascript.h"

FUZZ_TARGET(PluginMessage, R"({"callbackId":"1","data":{"eventType":2,"type":"byte[]","data":{"0":72,"1":105}}})",
            R"({"callbackId":1,"data":{"eventType":3,"code":1000,"reason":"x","wasClean":true},"error":null})") {
    PluginCallbackBridge bridge;
    WebSocketJavascript socket(
        bridge,
        {[](const auto&, const auto&) {}, [](const auto&, const auto&) {}, [](const auto&, auto, const auto&) {}, {}});
    socket.Connect(QUrl("wss://host/"));
    bridge.InvokeCallback(input);
}
