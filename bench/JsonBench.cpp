#include "sdk/core/json/Json.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

#include <benchmark/benchmark.h>

namespace {

// An answer of a web service with 1 MB.
const QByteArray& Document() {
    static const QByteArray document = [] {
        JsonList players;
        for (int64_t i = 0; i < 6'200; ++i) {
            players.push_back(JsonObject{{"userId", 5'000'000'000 + i},
                                         {"name", QString("Player %1 \u015f").arg(i)},
                                         {"balance", i * 1.25},
                                         {"isFriend", i % 3 == 0},
                                         {"badges", JsonList{1, 2, 3}},
                                         {"avatar", QString("https://images.example/avatars/%1.png").arg(i)}});
        }
        return Json::Serialize(JsonObject{{"players", players}});
    }();
    return document;
}

} // namespace

// Promised: reading and writing at no less than a third of the speed of Qt's own classes.
static void JsonRead(benchmark::State& state) {
    for (auto _ : state)
        benchmark::DoNotOptimize(Json::Deserialize(Document()));
    state.SetBytesProcessed(state.iterations() * Document().size());
}
BENCHMARK(JsonRead);

static void JsonReadByQt(benchmark::State& state) {
    for (auto _ : state)
        benchmark::DoNotOptimize(QJsonDocument::fromJson(Document()));
    state.SetBytesProcessed(state.iterations() * Document().size());
}
BENCHMARK(JsonReadByQt);

static void JsonWrite(benchmark::State& state) {
    const JsonValue value = Json::Deserialize(Document());
    for (auto _ : state)
        benchmark::DoNotOptimize(Json::Serialize(value));
    state.SetBytesProcessed(state.iterations() * Document().size());
}
BENCHMARK(JsonWrite);

static void JsonWriteByQt(benchmark::State& state) {
    const QJsonDocument value = QJsonDocument::fromJson(Document());
    for (auto _ : state)
        benchmark::DoNotOptimize(value.toJson(QJsonDocument::Compact));
    state.SetBytesProcessed(state.iterations() * Document().size());
}
BENCHMARK(JsonWriteByQt);
