#include "sdk/core/logging/Log.h"
#include "sdk/core/logging/Config.h"
#include "sdk/core/logging/LogSampler.h"
#include "support/Frames.h"

#include <QTemporaryFile>

#include <gtest/gtest.h>

#include <map>

struct NoisyThing;
struct Quiet;

namespace {

struct Heard : Dresk::AppenderBase {
    QStringList lines;
    QString stack;

    void WriteMessage(const Dresk::Line& line) override {
        lines += line.Name + ' ' + NameOf(line.Level) + ' ' + line.Message + ' ' + line.Exception.ToString();
        stack = line.StackTrace;
        Log<Quiet>::Error("from an appender");
        throw std::runtime_error("broken appender");
    }
    bool UsesStackTraceForLevel(LogLevel level) const override { return level == LogLevel::Error; }
};

struct Costly {
    int& asked;
    QString ToString() const { return QString::number(++asked); }
};

struct Talkative {
    QString ToString() const {
        Log<Quiet>::Error("{0}", *this);
        throw std::runtime_error("no text");
    }
};

} // namespace

TEST(Log, FollowsItsRules) {
    const auto heard = std::make_shared<Heard>();
    EXPECT_TRUE(Dresk::Config::RegisterAppender(" File", heard));
    const auto rules = Dresk::Config::Load(
        {"|enable|Trace|.*|file", ";disable;debug;Noisy;File ", "|enable|Info|.*", "|enable|Info|Quiet|console|7, 8"});
    ASSERT_TRUE(rules.IsSuccessful());
    EXPECT_EQ(rules.Value().size(), 3);
    Dresk::Config::SetRules(rules.Value());
    int asked = 0;
    Log<NoisyThing>::Debug("{0}", Costly{asked});
    EXPECT_EQ(asked, 0);
    Log<NoisyThing>::Info("{0} of {1}", Costly{asked}, 2.5);
    Log<Quiet>::Trace("plain {0} {{x}}");
    Log<Quiet>::Warn("only on the console for the players 7 and 8");
    EXPECT_TRUE(TakeLog().isEmpty());
    Dresk::Config::SetPlayerId("8");
    Log<Quiet>::Warn("{1}", 1);
    EXPECT_EQ(heard->lines,
              QStringList({"NoisyThing Info 1 of 2.5 ", "Quiet Trace plain {0} {{x}} ",
                           "Quiet Warn only on the console for the players 7 and 8 ", "Quiet Warn {1} "}));
    EXPECT_EQ(TakeLog(), QStringList("[Quiet] {1}"));
    EXPECT_EQ(heard->stack, "");
    {
        const Undo added = Dresk::Config::AddRule({false, LogLevel::Error, QRegularExpression("."), {"Console"}});
        Log<Quiet>::Error("for the file alone");
        EXPECT_GT(heard->stack.count('\n'), 3);
    }
    Dresk::Config::SetRules({Dresk::Rule()});
    EXPECT_TRUE(Dresk::Config::UnRegisterAppender("FILE"));
    EXPECT_FALSE(Dresk::Config::RegisterAppender("console", nullptr));
}

TEST(Log, RefusesRulesThatMakeNoSense) {
    for (const char* line : {"|enable|Verbose|.*|console", "|enable|Info|(|console"})
        EXPECT_EQ(Dresk::Config::Load({line}).Error(), DreskLoadError::InvalidFormat);
    EXPECT_EQ(Dresk::Config::LoadFromFile("/none").Error(), DreskLoadError::NotFound);
    QTemporaryFile file;
    ASSERT_TRUE(file.open());
    file.write("|enable|Info|a|console\r|enable|3|b|console\r\n\n");
    file.close();
    EXPECT_EQ(Dresk::Config::LoadFromFile(file.fileName()).Value().at(1).Level, LogLevel::Warn);

    const Undo broken = Dresk::Config::AddRule({true, LogLevel::Trace, QRegularExpression("(")});
    EXPECT_EQ(TakeLog().size(), 1);
    EXPECT_FALSE(Log<Quiet>::IsEnabled(LogLevel::Debug));
}

TEST(Log, TakesAnExceptionWithoutAPlaceAsTheCause) {
    const auto error = std::make_exception_ptr(std::runtime_error("why"));
    const auto other = std::make_exception_ptr(std::out_of_range("who"));
    Log<Quiet>::Warn("failed {{0}}", error);
    Log<Quiet>::Warn("{0} and {1}", 7, error);
    Log<Quiet>::Warn("twice", error, other);
    EXPECT_EQ(TakeLog(),
              QStringList({"[Quiet] failed {0} - with exception std::runtime_error: why",
                           "[Quiet] 7 and std::runtime_error: why",
                           "[Quiet] twice\nDetected exception in incorrectly formatted log:\nstd::out_of_range: who"
                           " - with exception std::runtime_error: why"}));
}

TEST(Log, WritesAnyValueAndNeverHarmsWhoLogs) {
    Log<Quiet>::Warn(
        "{0} {1} {2} {3} {4}", std::vector<std::vector<int>>{{1}}, std::map<int, bool>{{7, true}}, std::optional<int>(),
        [] { return QString("made"); }, Talkative());
    EXPECT_EQ(TakeLog(), QStringList("[Quiet] [ { [ { 1 } ] } ] [ { 7=True } ] (null) made (exceptionThrown)"));
    Log<Quiet>::Warn(QString(2'000, 'x') + "\nend");
    const QStringList pieces = TakeLog();
    ASSERT_EQ(pieces.size(), 4);
    EXPECT_EQ(pieces[1].size(), 900);
    EXPECT_EQ(pieces[3], "[Quiet] end");
}

TEST(LogSampler, KeepsAllLinesOfAPlayerOrNone) {
    Dresk::LogSampler byUser(0.5, true);
    EXPECT_FALSE(byUser.IsSampled({}));
    int kept = 0;
    for (int user = 0; user < 1'000; ++user) {
        const bool isKept = byUser.IsSampled(QString::number(user));
        EXPECT_EQ(byUser.IsSampled({}), isKept);
        kept += isKept;
    }
    EXPECT_NEAR(kept, 500, 100);
    Dresk::LogSampler all(1, false);
    EXPECT_TRUE(all.IsSampled({}));
}
