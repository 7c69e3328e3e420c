#include "sdk/core/logging/Config.h"
#include "sdk/core/logging/Log.h"

#include <benchmark/benchmark.h>

// Promised: below 20 ns.
static void LogLineBelowItsLevel(benchmark::State& state) {
    int attempt = 0;
    for (auto _ : state)
        Log<benchmark::State>::Debug("Retry {0} of {1}", ++attempt, "many");
}
BENCHMARK(LogLineBelowItsLevel);

// The cost up to the appender. Another thread writes the files, so no frame waits for the disk.
static void LogLineThatIsWritten(benchmark::State& state) {
    struct Sink : Dresk::AppenderBase {
        void WriteMessage(const Dresk::Line& line) override { benchmark::DoNotOptimize(line.Message.size()); }
    };
    Dresk::Config::RegisterAppender("bench", std::make_shared<Sink>());
    const Undo rule = Dresk::Config::AddRule(
        {.Level = LogLevel::Trace, .Pattern = QRegularExpression("^LogBench$"), .Appenders = {"bench"}});
    const Undo console = Dresk::Config::AddRule({.Enable = false,
                                                 .Level = LogLevel::Error,
                                                 .Pattern = QRegularExpression("^LogBench$"),
                                                 .Appenders = {"console"}});
    int attempt = 0;
    for (auto _ : state)
        Log<class LogBench>::Debug("Retry {0} of {1}", ++attempt, "many");
}
BENCHMARK(LogLineThatIsWritten);
