#include "game/connection/GameService.h"

#include "game/messages/LobbyMessages.h"
#include "game/messages/TurnMessages.h"
#include "support/Frames.h"
#include "support/OneServer.h"

#include <QCoreApplication>
#include <QtEndian>

#include <gtest/gtest.h>

namespace {

TurnTimeOutResponse TurnTimeOut(const char* user) { return {{}, user}; }

class GameServiceTest : public testing::Test {
protected:
    GameServiceTest() {
        game.OnConnected.Subscribe(lifetime, [this] { told += "connected"; });
        game.OnDisconnected.Subscribe(lifetime, [this] { told += "lost"; });
        game.OnConnectionFailed.Subscribe(lifetime, [this] { told += "failed"; });
        game.OnSlowConnection.Subscribe(lifetime, [this] { told += "slow"; });
        server.answer = [](const Envelope& request) {
            return request.Code == PingRequest::Code ? std::vector{Envelope::Of(PingResponse())}
                                                     : std::vector<Envelope>();
        };
        game.Connect({{"127.0.0.1", server.Port()}});
        Frame();
        game.OnLoggedIn();
    }

    void Hear(const char* who, int position = -1) {
        game.On<TurnTimeOutResponse>(
            lifetime, [this, who](const TurnTimeOutResponse& turn) { told += who + turn.UserId; }, position);
    }
    QString Told() { return std::exchange(told, {}).join(' '); }
    void Raw(const char* hex) { server.peer->Socket().write(QByteArray::fromHex(hex)); }

    FrameClock clock;
    OneServer server;
    GameService game;
    QStringList told;
    Lifetime lifetime;
};

} // namespace

TEST_F(GameServiceTest, TellsEachMessageOnceAndInOrder) {
    Hear("b");
    Hear("a", 0);
    Hear("c");
    server.Tell(TurnTimeOut("1"));
    server.peer->Send(Envelope::CompositeResponse(0, {Envelope::Of(TurnTimeOut("2")), Envelope::Of(TurnTimeOut("3"))}));
    Frame();
    EXPECT_EQ(Told(), "connected a1 b1 c1 a2 b2 c2 a3 b3 c3");
}

// A table is built while the dispatch is paused by the very message that opens it.
TEST_F(GameServiceTest, HoldsMessagesForWhoeverRegistersMeanwhile) {
    Hear("a");
    bool isPaused = false;
    game.On<TurnTimeOutResponse>(lifetime, [&](const TurnTimeOutResponse&) {
        if (!std::exchange(isPaused, true))
            game.Pause();
    });
    Hear("b");
    Told();
    server.Tell(TurnTimeOut("1"));
    server.Tell(TurnTimeOut("2"));
    Play(100ms);
    EXPECT_EQ(Told(), "a1");
    Hear("first", 0);
    Hear("last");
    game.Resume();
    EXPECT_EQ(Told(), "b1 first1 last1 first2 a2 b2 last2");
}

// What came together is told together, also when the first of it ends the connection.
TEST_F(GameServiceTest, BeginsNothingOfALostConnection) {
    Hear("a");
    game.On<TurnTimeOutResponse>(lifetime, [&](const TurnTimeOutResponse&) { game.Disconnect(); });
    Told();
    server.peer->Send(Envelope::CompositeResponse(0, {Envelope::Of(TurnTimeOut("1")), Envelope::Of(TurnTimeOut("2"))}));
    server.Tell(TurnTimeOut("3"));
    Frame();
    EXPECT_EQ(Told(), "a1 lost a2");
}

TEST_F(GameServiceTest, TellsAtOnceThatARequestDidNotGoOut) {
    game.SetNetworkReachable(false);
    game.On<LocalErrorGameResponse>(lifetime, [this](const LocalErrorGameResponse& error) {
        told += QString::number(error.FailedRequestCode);
        if (error.FailedRequestCode == PlayNowRequest::Code)
            game.Send(LeaveRoomRequest()); // in the middle of telling the same kind of message
    });
    game.On<LocalErrorGameResponse>(lifetime, [this](const LocalErrorGameResponse& error) {
        told += "then" + QString::number(error.FailedRequestCode);
    });
    game.On<TurnTimeOutResponse>(lifetime, [this](const TurnTimeOutResponse&) {
        game.Send(PlayNowRequest());
        told += "sent";
    });
    Hear("a");
    Told();
    server.Tell(TurnTimeOut("1"));
    Frame();
    EXPECT_EQ(Told(), "1022 1002 then1002 then1022 sent a1");
    game.Pause();
    game.Send(PlayNowRequest());
    EXPECT_EQ(Told(), "");
    game.Resume();
    EXPECT_EQ(Told(), "1022 1002 then1002 then1022");
    TakeLog();
}

TEST_F(GameServiceTest, LogsWhatItDoesNotKnow) {
    Hear("a");
    Told();
    server.peer->Send({1003, QByteArray::fromHex("912a")});
    server.peer->Send({PingResponse::Code, QByteArray::fromHex("c0")});
    server.peer->Send({TurnTimeOutResponse::Code, QByteArray::fromHex("93000005")});
    server.Tell(TurnTimeOut("1"));
    Frame();
    EXPECT_EQ(Told(), "a1");
    const QStringList log = TakeLog();
    ASSERT_EQ(log.size(), 3) << log.join('\n').toStdString();
    EXPECT_TRUE(log[0].endsWith("Could not find response formatter: [\"1003\",[42]]")) << log[0].toStdString();
    EXPECT_TRUE(log[1].endsWith("[\"1998\",null]")) << log[1].toStdString();
    EXPECT_TRUE(log[2].endsWith("Could not parse response: 4100")) << log[2].toStdString();
}

TEST_F(GameServiceTest, AListenerMayLeaveThrowOrDeleteItself) {
    auto own = std::make_unique<Lifetime>();
    game.On<TurnTimeOutResponse>(*own, [&](const TurnTimeOutResponse&) {
        own.reset();
        throw std::runtime_error("That went wrong");
    });
    Lifetime ended;
    ended.End();
    game.On<TurnTimeOutResponse>(ended, [&](const TurnTimeOutResponse&) { told += "too late"; });
    Hear("a");
    Told();
    server.Tell(TurnTimeOut("1"));
    server.Tell(TurnTimeOut("2"));
    Frame();
    EXPECT_EQ(Told(), "a1 a2");
    EXPECT_EQ(TakeLog().filter("That went wrong").size(), 1) << "the second message has not found it";
}

TEST_F(GameServiceTest, ReadsFramesHoweverTheyArrive) {
    Hear("a");
    Told();
    const QByteArray turn = Envelope::Of(TurnTimeOut("1")).Pack();
    QByteArray frame(4, '\0');
    qToBigEndian(static_cast<int32_t>(turn.size()), frame.data());
    frame += turn;
    for (const char byte : frame) {
        server.peer->Socket().write(&byte, 1);
        server.peer->Socket().flush();
        QCoreApplication::processEvents();
    }
    EXPECT_EQ(Told(), "a1");
    Raw("00000003 c1c1c1");
    server.peer->Socket().write(frame);
    server.peer->Socket().flush();
    while (told.isEmpty())
        QCoreApplication::processEvents();
    EXPECT_EQ(Told(), "a1") << "a frame of rubbish is passed over";
    TakeLog();
    Raw("7fffffff 00");
    while (game.IsConnected())
        QCoreApplication::processEvents();
    EXPECT_EQ(Told(), "lost") << "nobody reads two gigabytes";
    TakeLog();
}

TEST_F(GameServiceTest, AsksASilentServerAndGivesItUp) {
    Told();
    Play(20s);
    EXPECT_EQ(server.requests, std::vector<int32_t>(6, PingRequest::Code)) << "one each 3 s";
    EXPECT_EQ(Told(), "");
    server.answer = {};
    Play(5s);
    EXPECT_EQ(Told(), "") << "less than 5 s after the first unanswered one";
    Play(5s);
    EXPECT_EQ(Told(), "slow lost");
    EXPECT_FALSE(game.IsConnected());
    TakeLog();
}

TEST_F(GameServiceTest, OnlyAConnectionInUseIsCalledSlow) {
    constexpr auto untilItAsks = 3100ms;
    server.answer = {};
    Told();
    Play(untilItAsks);
    game.OnApplicationPause(true);
    Frame(10s);
    game.OnApplicationPause(false);
    EXPECT_EQ(Told(), "");
    Play(untilItAsks);
    server.peer.reset();
    Play(10s);
    EXPECT_EQ(Told(), "lost");
}

TEST_F(GameServiceTest, WhoAsksAgainGetsTheNextAnswer) {
    std::optional<Task<TurnTimeOutResponse>> again;
    game.On<TurnTimeOutResponse>(lifetime, [&](const TurnTimeOutResponse&) {
        if (!again)
            again = game.Ask<TurnTimeOutResponse>(LeaveRoomRequest());
    });
    server.Tell(TurnTimeOut("1"));
    Frame();
    ASSERT_TRUE(again);
    EXPECT_FALSE(again->HasEnded());
    server.Tell(TurnTimeOut("2"));
    Frame();
    ASSERT_TRUE(again->HasEnded());
    EXPECT_EQ(ResultOf(*again).UserId, "2");
}

TEST_F(GameServiceTest, AQuestionAlwaysEnds) {
    server.answer = [](const Envelope& request) {
        return request.Code == LeaveRoomRequest::Code ? std::vector{Envelope::Of(LeaveRoomResponse())}
                                                      : std::vector<Envelope>();
    };
    const auto answered = game.Ask<LeaveRoomResponse>(LeaveRoomRequest());
    const auto unanswered = game.Ask<PlayNowResponse>(PlayNowRequest(), 2s);
    Frame();
    ASSERT_TRUE(answered.HasEnded());
    EXPECT_TRUE(ResultOf(answered).Success());
    EXPECT_FALSE(unanswered.HasEnded());
    Play(2s);
    ASSERT_TRUE(unanswered.HasEnded());
    EXPECT_EQ(ResultOf(unanswered).ErrorCode, static_cast<int32_t>(AskError::TimedOut));

    const auto lost = game.Ask<PlayNowResponse>(PlayNowRequest());
    server.peer.reset();
    Frame();
    ASSERT_TRUE(lost.HasEnded());
    EXPECT_EQ(ResultOf(lost).ErrorCode, static_cast<int32_t>(AskError::ConnectionLost));
    const auto unsent = game.Ask<PlayNowResponse>(PlayNowRequest());
    ASSERT_TRUE(unsent.HasEnded());
    EXPECT_EQ(ResultOf(unsent).ErrorCode, static_cast<int32_t>(AskError::NotSent));
    TakeLog();
}

TEST_F(GameServiceTest, ComesBackAfterALossWithoutAnythingOfTheOldConnection) {
    Hear("a");
    server.peer->Socket().write(QByteArray::fromHex("0000002092a4"));
    server.peer->Socket().flush();
    server.peer.reset();
    while (game.IsConnected())
        QCoreApplication::processEvents();
    EXPECT_EQ(Told(), "connected lost");
    game.Connect({{"127.0.0.1", server.Port()}});
    Frame();
    server.Tell(TurnTimeOut("1"));
    Frame();
    EXPECT_EQ(Told(), "connected a1");
    game.Disconnect();
    game.OnLoggedIn();
    EXPECT_EQ(Told(), "lost") << "gone while the login was still busy";
    game.Connect({});
    EXPECT_EQ(Told(), "failed");
    TakeLog();
}

// A login that gives up leaves nothing behind that could disturb the next one.
TEST_F(GameServiceTest, ANewAttemptEndsTheOneBefore) {
    const std::vector<GameServerAddress> here{{"127.0.0.1", server.Port()}};
    const ClosedPort closed;
    const std::vector<GameServerAddress> nowhere{{"127.0.0.1", closed.Port()}};
    game.SilentDisconnect();
    game.Connect(here);
    game.SilentDisconnect();
    Told();
    Play(1s);
    EXPECT_FALSE(game.IsConnected());
    EXPECT_EQ(Told(), "");

    game.Connect(here);
    game.Connect(nowhere);
    Frame();
    EXPECT_EQ(Told(), "failed");
    game.Connect(here);
    Frame();
    game.Connect(nowhere);
    Frame();
    EXPECT_EQ(Told(), "connected failed");
    game.Connect(nowhere);
    game.Connect(here);
    Frame();
    EXPECT_EQ(Told(), "connected");
}

// An address that no socket of the older protocol can reach.
TEST_F(GameServiceTest, TriesOnceMoreWithIPv6Only) {
    game.SilentDisconnect();
    for (int attempt = 0; attempt < 2; ++attempt) { // the next connection begins with both protocols again
        Told();
        game.Connect({{"255.255.255.255", 9}});
        Frame();
        EXPECT_EQ(Told(), "failed");
        EXPECT_EQ(TakeLog().filter("IPv6 only").size(), 1);
    }
}

TEST_F(GameServiceTest, MaintenanceHoldsBackWhatIsSent) {
    int notices = 0;
    game.OnUnderMaintenance.Subscribe(lifetime, [&](const GameNotificationResponse& notice) {
        EXPECT_EQ(notice.Message, "at 12");
        ++notices;
    });
    server.Tell(GameNotificationResponse{{}, "at 12"});
    Frame();
    game.Send(PlayNowRequest());
    Frame();
    EXPECT_EQ(notices, 2);
    EXPECT_TRUE(server.requests.empty());
}

// Otherwise each waits until the other side has confirmed the one before.
TEST(MessageSocket, SendsSmallMessagesAtOnce) {
    const FrameClock clock;
    const OneServer server;
    auto* socket = new QTcpSocket;
    const MessageSocket client(socket);
    socket->connectToHost("127.0.0.1", static_cast<quint16>(server.Port()));
    while (!server.peer)
        QCoreApplication::processEvents();
    for (QTcpSocket* end : {socket, &server.peer->Socket()})
        EXPECT_EQ(end->socketOption(QAbstractSocket::LowDelayOption).toInt(), 1);
}

// The game itself does not use it: it comes back through a login.
TEST(Connection, CanComeBackByItself) {
    const FrameClock clock;
    const OneServer server;
    const ClosedPort closed;
    const int32_t nobody = closed.Port();
    std::vector<std::pair<DisconnectReason, int64_t>> ends;
    Lifetime lifetime;
    Connection connection({.MaxReconnectionAttempts = 3, .ReconnectionStrategy = ReconnectionStrategy::Exponential});
    connection.disconnected.Subscribe(lifetime, [&](DisconnectReason reason) {
        ends.emplace_back(reason, std::chrono::round<std::chrono::seconds>(FrameClock::Instance().Now()).count());
    });
    connection.Connect({{"127.0.0.1", server.Port()}, {"127.0.0.1", nobody}, {"127.0.0.1", nobody}});
    Frame();
    ASSERT_EQ(connection.State(), ConnectionState::Connected);
    server.peer->Socket().abort();
    Play(3100ms);
    using enum DisconnectReason;
    EXPECT_EQ(ends, (std::vector<std::pair<DisconnectReason, int64_t>>{
                        {ServerClose, 0}, {ConnectingTimeout, 0}, {ConnectingTimeout, 3}}));
    Play(6100ms); // the third attempt is at the first server again
    EXPECT_EQ(connection.State(), ConnectionState::Connected);
    EXPECT_EQ(ends.size(), 3);
    connection.Disconnect();
    EXPECT_EQ(ends.back().first, Manual);
    Play(10s);
    EXPECT_EQ(connection.State(), ConnectionState::Disconnected);
}
