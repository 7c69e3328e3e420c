/*
 * Compares the speed of RecordCodec with that of msgpack on two large sample messages. Login and
 * Start build the samples, and four templates time reading and writing, one pair for each library.
 * Both sides work on the bytes that RecordCodec packs and report bytes per second, so the rows of
 * a pair can be set against each other directly.
 */
#include "game/messages/GameMessages.h"
#include "game/messages/LoginMessages.h"

#include <msgpack.hpp>

#include <benchmark/benchmark.h>

namespace {

// The answer to a login, with all rooms, menu items and nicknames.
LoginResponse Login() {
    LoginResponse login;
    login.User.UserId = "5000000000";
    login.User.Name = QString::fromUtf8("Zeynep Ünlü");
    login.User.Chips = 123'456'789;
    // The amounts grow with the index: room 0 has a cost of 1,000, so MinChips is 2,000 and
    // MaxCost 100,000; room 29 has 30,000, 60,000 and 3,000,000.
    for (int64_t i = 0; i < 30; ++i) {
        const int64_t cost = 1'000 * (i + 1);
        login.Rooms.push_back({{.RoomId = i,
                                .Name = "Room " + QString::number(i),
                                .Users = 250,
                                .MaxCost = cost * 100,
                                .MinCost = cost,
                                .MinChips = cost * 2,
                                .RejectRules = {{RejectRuleKind::HighChips, {10, {}, 1'000'000, {}}}},
                                .BetSplit = {cost * 10, cost * 50}},
                               RoomSpecification()});
    }
    for (int64_t i = 0; i < 15; ++i)
        login.MenuItems.push_back({"CLASSIC_ROOMS", "Classic rooms", "server-1", {1, 2, 3, 4, 5}, 12'345, ""});
    for (int64_t i = 0; i < 40; ++i) {
        // These ids do not fit into 32 bits, so they take the longer integer form.
        login.BlockedFriends.push_back(6'000'000'000 + i);
        login.UserProfilePreferences.push_back({6'000'000'000 + i, "Nickname", 3});
    }
    return login;
}

// The start message for a player who comes back into a round with a full board.
GameStartResponse Start() {
    GameStartResponse start;
    start.Turn = "5000000000";
    start.TileIds.assign(21, 77);
    for (int32_t row = 0; row < 20; ++row)
        start.Lines.push_back({row, 3, {11, 12, 13, 14}});
    start.OpenNumbers.assign(4, 101);
    start.TileCounts.assign(4, 14);
    start.Penalties.emplace(4, -1);
    start.Scores.assign(5, std::vector<PlayerScore>(4, {202, 101}));
    start.ThrownTilesIds.assign(4, std::vector<int32_t>(10, 42));
    return start;
}

template <class Message> void Read(benchmark::State& state, const Message& message) {
    const QByteArray bytes = RecordCodec<Message>::Pack(message);
    for (auto _ : state)
        benchmark::DoNotOptimize(RecordCodec<Message>::Unpack(bytes));
    state.SetBytesProcessed(state.iterations() * bytes.size());
}

// Unpacks into msgpack's generic objects, not into a Message. The returned handle owns their
// memory, so allocating and releasing it is part of the measured time.
template <class Message> void ReadByMsgpack(benchmark::State& state, const Message& message) {
    const QByteArray bytes = RecordCodec<Message>::Pack(message);
    for (auto _ : state)
        benchmark::DoNotOptimize(msgpack::unpack(bytes.constData(), static_cast<size_t>(bytes.size())));
    state.SetBytesProcessed(state.iterations() * bytes.size());
}

template <class Message> void Write(benchmark::State& state, const Message& message) {
    for (auto _ : state)
        benchmark::DoNotOptimize(RecordCodec<Message>::Pack(message));
    // Packs once more after the loop, when the clock has stopped, just to learn the size.
    state.SetBytesProcessed(state.iterations() * RecordCodec<Message>::Pack(message).size());
}

template <class Message> void WriteByMsgpack(benchmark::State& state, const Message& message) {
    const QByteArray bytes = RecordCodec<Message>::Pack(message);
    // The handle must outlive the loop, because the object packed there lies in its memory.
    const msgpack::object_handle object = msgpack::unpack(bytes.constData(), static_cast<size_t>(bytes.size()));
    for (auto _ : state) {
        // A new buffer each time, so that its allocation is measured as well.
        msgpack::sbuffer buffer;
        msgpack::pack(buffer, object.get());
        benchmark::DoNotOptimize(buffer.data());
    }
    state.SetBytesProcessed(state.iterations() * bytes.size());
}

} // namespace

// Promised: reading and writing at no less than half the speed of msgpack-cxx with objects of its own.
BENCHMARK_CAPTURE(Read, Login, Login());
// The macro puts Login() into the function it registers, so the message is built on each entry,
// before the timed loop. The row is called ReadByMsgpack/Login.
BENCHMARK_CAPTURE(ReadByMsgpack, Login, Login());
BENCHMARK_CAPTURE(Read, Start, Start());
BENCHMARK_CAPTURE(ReadByMsgpack, Start, Start());
BENCHMARK_CAPTURE(Write, Login, Login());
BENCHMARK_CAPTURE(WriteByMsgpack, Login, Login());
BENCHMARK_CAPTURE(Write, Start, Start());
BENCHMARK_CAPTURE(WriteByMsgpack, Start, Start());
