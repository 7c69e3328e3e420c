/*
 * Drives the transport over a socket whose steps the test makes itself, so opening, messages and
 * closing come in a chosen order without a network. The fixture gathers the state names and
 * received bytes the transport reports, while the socket keeps what was sent.
 */
#include "game/connection/TransportWebSocket.h"

#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

struct SocketByHand : WebSocketBase {
    void Connect(const QUrl& url, const QStringList&) override {
        state = url.isValid() ? ::ReadyState::Connecting : ::ReadyState::Closed;
    }
    void Send(const Message& message) override { sent.push_back(message); }
    // Stops at Closing without raising OnClose, so a test can slip in a late message before the
    // end arrives.
    void Close(uint16_t, const QString&) override { state = ::ReadyState::Closing; }
    ::ReadyState ReadyState() const override { return state; }

    void Open() {
        state = ::ReadyState::Open;
        OnOpen.Raise();
    }

    ::ReadyState state = ::ReadyState::Closed;
    std::vector<Message> sent;
};

struct TransportWebSocketTest : testing::Test {
    explicit TransportWebSocketTest(WebSocketMode mode = WebSocketMode::Byte)
        : transport(std::unique_ptr<WebSocketBase>(socket), mode) {
        transport.StateChanged.Subscribe(lifetime, [this](ConnectionState state) { states << NameOf(state); });
        transport.MessageReceived.Subscribe(lifetime, [this](const QByteArray& bytes) { received += bytes; });
    }

    // Empties the list as it is read, so a check sees just the states since the check before.
    QString States() { return std::exchange(states, {}).join(' '); }

    // The unique_ptr made in the constructor takes this pointer over, so the fixture must not
    // delete it. It stands before transport because members are initialised in the order of
    // declaration.
    SocketByHand* socket = new SocketByHand;
    TransportWebSocket transport;
    QStringList states;
    QByteArray received;
    Lifetime lifetime;
};

struct TextTransportTest : TransportWebSocketTest {
    TextTransportTest() : TransportWebSocketTest(WebSocketMode::String) {}
};

const QUrl server("wss://game.example");

} // namespace

TEST_F(TransportWebSocketTest, CarriesBytesBothWays) {
    transport.Send("early");
    EXPECT_TRUE(transport.Connect(server));
    EXPECT_FALSE(transport.Connect(server));
    socket->Open();
    transport.Send("abc");
    // "early" was sent before Connect and is dropped, not kept for later.
    ASSERT_EQ(socket->sent.size(), 1);
    EXPECT_EQ(std::get<QByteArray>(socket->sent[0]), "abc");
    socket->OnMessage.Raise(QByteArray("\0\1", 2));
    socket->OnMessage.Raise(QString::fromUtf8("ü"));
    // A text message is received as UTF-8: ü gives c3 bc, so 2 + 2 bytes make 4.
    EXPECT_EQ(received, QByteArray("\0\1\xc3\xbc", 4));
    transport.Disconnect();
    socket->OnMessage.Raise(QByteArray("late"));
    socket->OnClose.Raise({});
    EXPECT_EQ(received.size(), 4);
    EXPECT_EQ(States(), "Connecting Connected Disconnecting Disconnected");
    EXPECT_EQ(TakeLog().size(), 2);
}

TEST_F(TransportWebSocketTest, EndsHoweverItFails) {
    EXPECT_FALSE(transport.Connect(QUrl()));
    EXPECT_EQ(States(), "Connecting Disconnected");
    transport.Connect(server);
    socket->OnError.Raise();
    EXPECT_EQ(States(), "Connecting Disconnected");
    transport.Connect(server);
    transport.Disconnect();
    EXPECT_EQ(States(), "Connecting Disconnected");
}

TEST_F(TextTransportTest, SendsTexts) {
    transport.Connect(server);
    socket->Open();
    transport.Send("abc");
    EXPECT_EQ(std::get<QString>(socket->sent.at(0)), "abc");
}
