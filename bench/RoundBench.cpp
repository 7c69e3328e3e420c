#include "Frames.h"
#include "game/connection/MessageSocket.h"
#include "game/messages/TableMessages.h"
#include "game/table/TableLink.h"

#include <benchmark/benchmark.h>

#include <QTcpServer>

namespace {

// All messages that a spectator gets during a round.
std::vector<Envelope> RecordRound() {
    Application& application = TheApplication();
    GameServer& server = application.standin.games;
    Account& account = application.standin.accounts.OfDevice("bench");
    auto* connection = new QTcpSocket;
    connection->connectToHost("127.0.0.1", server.Port());
    connection->waitForConnected();
    MessageSocket socket(connection);
    std::vector<Envelope> heard;
    bool isOver = false;
    std::optional<int64_t> tableId;
    Lifetime lifetime;
    // The first table list only supplies the id. Keeping starts with the answer to the join, and
    // from then on every message is kept, up to and including the end of the round.
    socket.received.Subscribe(lifetime, [&](const Envelope& message) {
        if (message.Code == RoomTablesUpdateResponse::Code && !tableId)
            tableId = RecordCodec<RoomTablesUpdateResponse>::Unpack(message.Record)->TableStatusList.at(0).TableId;
        else if (message.Code == JoinTableResponse::Code || !heard.empty())
            heard.push_back(message);
        isOver |= message.Code == RoundOverResponse::Code;
    });
    LoginRequest login;
    login.UserId = account.Id;
    login.Hash = application.standin.accounts.BeginSession(account);
    Settle();
    socket.Send(Envelope::Of(login));
    socket.Send(Envelope::Of(JoinRoomRequest{1}));
    Settle();
    // The list must have arrived in the Settle before this, since value() throws without an id.
    socket.Send(Envelope::Of(JoinBasicTableAsSpectatorRequest{tableId.value()}));
    while (!isOver) {
        application.clock.Advance(100ms);
        Settle();
    }
    return heard;
}

// Each round's messages arrive, are unpacked and logged. With `isFollowed` a table also follows them.
void Replay(benchmark::State& state, bool isFollowed) {
    // Static, because the library may enter this function several times while it looks for a
    // number of iterations; the round is played just once in a process.
    static const std::vector<Envelope> round = RecordRound();
    QTcpServer server;
    // Without a port the system picks a free one, which Connect then asks for.
    server.listen(QHostAddress::LocalHost);
    GameService game;
    game.Connect({{"127.0.0.1", server.serverPort()}});
    while (!server.hasPendingConnections())
        QCoreApplication::processEvents();
    MessageSocket peer(server.nextPendingConnection());
    Settle();
    game.OnLoggedIn();
    std::optional<TableLink> link;
    if (isFollowed)
        link.emplace(game, TableSetup{.IsSpectator = true});
    std::vector<double> times;
    for (auto _ : state) {
        const double begin = CpuTime();
        for (const Envelope& message : round)
            peer.Send(message);
        // Sending alone delivers nothing to the game, so the time must include this.
        Settle();
        times.push_back(CpuTime() - begin);
    }
    // A lost connection or an empty board would mean that the table did not follow, and its time
    // would say nothing.
    if (link && (!game.IsConnected() || link->table.GetGrid().GetSets().empty()))
        state.SkipWithError("The table is out of step");
    state.counters["messages"] = static_cast<double>(round.size());
    state.counters["median ms"] = ShareOf(times, 0.5);
}

} // namespace

// Promised: the difference of the two, which is the cost of the table model, stays below 5 ms for a whole round.
static void HearARound(benchmark::State& state) { Replay(state, false); }
static void FollowARound(benchmark::State& state) { Replay(state, true); }
BENCHMARK(HearARound);
BENCHMARK(FollowARound);
