#include "sdk/core/logging/Log.h"
#include "sdk/core/logging/Config.h"
#include "sdk/core/util/Preconditions.h"
#include "sdk/core/util/Result.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

struct NoisyThing;
struct Quiet;
NAMED_ENUM(ShopError, None, Closed)

namespace {

struct Heard : Dresk::AppenderBase {
    QStringList lines;
    void WriteMessage(const Dresk::Line& line) override {
        lines += line.Name + ' ' + NameOf(line.Level) + ' ' + line.Message + ' ' + line.Exception;
        Log<Quiet>::Error("from an appender");
        throw std::runtime_error("broken appender");
    }
};

struct Costly {
    int& asked;
    QString ToString() const { return QString::number(++asked); }
};

} // namespace

TEST(Log, FollowsItsRules) {
    const auto heard = std::make_shared<Heard>();
    EXPECT_TRUE(Dresk::Config::RegisterAppender(" File", heard));
    const auto rules = Dresk::Config::Load(
        {"|enable|Trace|.*|file", ";disable;debug;Noisy;File ", "|enable|Info|.*", "|enable|Info|Quiet|console|7, 8"});
    ASSERT_TRUE(rules);
    EXPECT_EQ(rules->size(), 3);
    Dresk::Config::SetRules(*rules);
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
    for (const char* line : {"|enable|Verbose|.*|console", "|enable|Info|(|console"})
        EXPECT_FALSE(Dresk::Config::Load({line}));
    Dresk::Config::SetRules({Dresk::Rule()});
}

TEST(Log, TakesAnExceptionWithoutAPlaceAsTheCause) {
    const auto error = std::make_exception_ptr(std::runtime_error("why"));
    Log<Quiet>::Warn("failed", error);
    Log<Quiet>::Warn("{0} and {1}", 7, error);
    EXPECT_FALSE(Preconditions::NotNullOrEmpty("", "stray { brace"));
    EXPECT_EQ(TakeLog(), QStringList({"[Quiet] failed - with exception std::runtime_error: why",
                                      "[Quiet] 7 and std::runtime_error: why",
                                      "[Preconditions] Precondition Failed! String is null or empty when it's supposed "
                                      "to be not null or empty. stray { brace"}));
}

TEST(Result, TellsWhatFailedAndWhy) {
    const auto inner = Result<ShopError>::Failure(ShopError::Closed, "it is night");
    const auto outer = Result<ShopError, int>::Failure(ShopError::Closed, {}, {}, &inner.Info());
    EXPECT_EQ(outer.ToString(),
              "Error: Error=Closed, Message=Closed.  Inner Error: \nError=Closed, Message=it is night.");
    EXPECT_EQ(outer.Value(), 0);
    const auto success = Result<ShopError, int>::Success(5);
    EXPECT_TRUE(success.IsSuccessful());
    EXPECT_EQ(success.Value(), 5);
}
