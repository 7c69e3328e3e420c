#include "sdk/platform/socket/WebSocketClientWrapper.h"
#include "sdk/platform/socket/WebSocketJavascript.h"
#include "support/Frames.h"

#include <QTest>
#include <QWebSocketServer>

#include <gtest/gtest.h>

namespace {

// What a socket tells, as text.
struct SocketDiary {
    explicit SocketDiary(WebSocketBase& socket) {
        socket.OnOpen.Subscribe(lifetime, [this] { words += "open"; });
        socket.OnMessage.Subscribe(lifetime, [this](const WebSocketBase::Message& message) {
            const auto* text = std::get_if<QString>(&message);
            words += text ? *text : "bytes " + QString::fromLatin1(std::get<QByteArray>(message).toHex());
        });
        socket.OnClose.Subscribe(lifetime, [this](const WebSocketCloseEvent& close) {
            words += QString("close %1 %2 %3").arg(close.Code).arg(close.Reason).arg(close.WasClean);
        });
        socket.OnError.Subscribe(lifetime, [this] { words += "error"; });
    }

    QStringList words;
    Lifetime lifetime;
};

} // namespace

TEST(WebSocket, TalksToAServerAndLeavesTheOldOneWhenItConnectsAnew) {
    QWebSocketServer server("echo", QWebSocketServer::NonSecureMode);
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    int left = 0;
    QObject::connect(&server, &QWebSocketServer::newConnection, &server, [&] {
        QWebSocket* peer = server.nextPendingConnection();
        peer->setParent(&server);
        QObject::connect(peer, &QWebSocket::textMessageReceived, peer, &QWebSocket::sendTextMessage);
        QObject::connect(peer, &QWebSocket::binaryMessageReceived, peer, &QWebSocket::sendBinaryMessage);
        QObject::connect(peer, &QWebSocket::disconnected, peer, [&] { ++left; });
    });
    WebSocketClientWrapper socket;
    SocketDiary diary(socket);
    const auto hears = [&](const QStringList& words) { return QTest::qWaitFor([&] { return diary.words == words; }); };
    socket.Connect(server.serverUrl());
    EXPECT_EQ(socket.ReadyState(), ReadyState::Connecting);
    EXPECT_TRUE(hears({"open"}));
    socket.Send(QString("ığ"));
    EXPECT_TRUE(hears({"open", "ığ"}));
    socket.Send(QByteArray("\0\xff", 2));
    EXPECT_TRUE(hears({"open", "ığ", "bytes 00ff"}));

    diary.words.clear();
    socket.Connect(server.serverUrl());
    EXPECT_TRUE(hears({"open"})) << "nothing is heard of the old one";
    EXPECT_TRUE(QTest::qWaitFor([&] { return left == 1; }));
    socket.Close(1000, "bye");
    EXPECT_TRUE(hears({"open", "close 1000 bye 1"})) << diary.words.join(';').toStdString();
    EXPECT_EQ(socket.ReadyState(), ReadyState::Closed);

    socket.Connect(QUrl("ws://example.com")); // in the clear
    EXPECT_EQ(TakeLog().size(), 1);
    diary.words.clear();
    socket.Connect(QUrl("ws://127.0.0.1:1"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return diary.words.contains("error"); }));
}

TEST(WebSocket, HearsTheBrowsersOwnThroughTheBridge) {
    PluginCallbackBridge bridge;
    QStringList calls;
    const WebSocketPlugin browser{
        [&](const QString& reference, const QString& url) { calls += "create " + reference + ' ' + url; },
        [&](const QString& reference, const auto& message) { calls += reference + ' ' + std::get<QString>(message); },
        [&](const QString& reference, uint16_t code, const QString&) {
            calls += "close " + reference + ' ' + QString::number(code);
        },
        [](const QString&) { return ReadyState::Open; }};
    {
        WebSocketJavascript socket(bridge, browser);
        SocketDiary diary(socket);
        EXPECT_EQ(socket.ReadyState(), ReadyState::Closed);
        socket.Connect(QUrl("wss://host/"));
        socket.Send(QString("hi"));
        const auto tell = [&](const QByteArray& event) {
            bridge.InvokeCallback(R"({"callbackId":"1","data":)" + event + '}');
        };
        tell(R"({"eventType":1})");
        tell(R"({"eventType":2,"type":"string","data":"hi"})");
        tell(R"({"eventType":2,"type":"byte[]","data":{"0":72,"1":300}})");
        tell(R"({"eventType":3,"code":1001,"reason":"r","wasClean":true})");
        tell(R"({"eventType":4})");
        EXPECT_EQ(diary.words, QStringList({"open", "hi", "bytes 482c", "close 1001 r 1", "error"}));
        for (const char* bad : {R"({"eventType":3,"code":70000,"reason":"r","wasClean":true})", "{}", "null",
                                R"({"eventType":2,"type":"byte[]","data":{"0":"x"}})", R"({"eventType":2,"type":"x"})"})
            tell(bad);
        EXPECT_EQ(diary.words.size(), 5);
        EXPECT_EQ(TakeLog().size(), 5);
    }
    EXPECT_EQ(calls, QStringList({"create 1 wss://host/", "1 hi", "close 1 1000"}));
    EXPECT_FALSE(bridge.UnregisterCallback("1"));
    TakeLog();
}
