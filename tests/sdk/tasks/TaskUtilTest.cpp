#include "sdk/core/tasks/TaskUtil.h"

#include "sdk/core/tasks/ExclusiveTasks.h"
#include "sdk/core/tasks/RetryHelper.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

NAMED_ENUM(Fault, None, Broken)

struct Worker {
    FrameClock clock;
    std::string done;
    Lifetime lifetime;

    Task<int> Wait(std::chrono::milliseconds length, int answer) {
        co_await Delay(length);
        if (answer < 0)
            throw std::runtime_error("broken");
        co_return answer;
    }
    Task<void> Write(std::string text, std::chrono::milliseconds length) {
        done += text;
        if (length > 0ms)
            co_await Delay(length);
        done += text;
        if (text == "b")
            throw std::runtime_error("b broke");
    }
    Task<void> Hear(Task<void> work) {
        try {
            co_await work;
            done += '.';
        } catch (const std::exception& error) {
            done += '!';
        }
    }
    Task<void> Race() {
        const auto inTime = co_await WithTimeout(*this, Wait(1s, 7), 2s);
        const auto late = co_await WithTimeout(*this, Wait(3s, 7), 2s);
        const size_t first = co_await WhenAny(*this, std::vector{Wait(2s, 0), Wait(1s, 0)});
        const bool isOver = co_await WithTimeout(*this, Delay(1s), 2s) && !co_await WithTimeout(*this, Delay(3s), 2s);
        done = std::to_string(inTime.value_or(0)) + (late ? "late" : "-") + std::to_string(first) + (isOver ? "." : "");
    }
};

// Fails as often as it is told to, and counts.
struct TaskShop {
    int attempts = 0;
    int failures = 0;
    Lifetime lifetime;

    Task<Result<Fault>> Open() {
        co_await NextFrame();
        if (++attempts > failures)
            co_return Result<Fault>::Success();
        if (attempts == 2)
            throw std::runtime_error("no network");
        co_return Result<Fault>::Failure(Fault::Broken);
    }
};

} // namespace

TEST(TaskUtil, RacesSeveralTasks) {
    Worker worker;
    worker.Race();
    Play(10s);
    EXPECT_EQ(worker.done, "7-1.");
    EXPECT_THROW(ResultOf(WhenAny(worker, std::vector<Task<int>>())), std::invalid_argument);
}

TEST(TaskUtil, WaitsForAllAndTellsTheWorst) {
    Worker worker;
    const auto cancelled = TaskSource<int>().GetTask();
    const auto all = WhenAll(worker, std::vector{worker.Wait(2s, 2), worker.Wait(1s, 1)});
    const auto one = WhenAll(worker, std::vector{worker.Wait(2s, 2), cancelled});
    const auto worst = WhenAll(worker, std::vector{cancelled, worker.Wait(2s, -1), worker.Wait(3s, 3)});
    const auto silent = WhenAll(worker, std::vector{Delay(1s), TaskSource<void>().GetTask()});
    Play(2500ms);
    EXPECT_EQ(ResultOf(all), (std::vector{2, 1}));
    EXPECT_TRUE(one.IsCancelled());
    EXPECT_TRUE(silent.IsCancelled());
    EXPECT_FALSE(worst.HasEnded());
    Play(1s);
    EXPECT_THROW(ResultOf(worst), std::runtime_error);
}

TEST(TaskUtil, LogsWhatNobodyLooksAt) {
    Worker worker;
    TaskShop shop{.failures = 1};
    LogIfAnyErrors(shop, worker.Wait(0s, 1), "fine");
    LogIfAnyErrors(shop, worker.Wait(0s, -1), "wait");
    LogIfAnyErrors(shop, shop.Open(), "open");
    const auto cancelled = TaskSource<void>().GetTask();
    EXPECT_TRUE(LogIfAnyErrors(shop, cancelled, "source").IsCancelled());
    Frame();
    const QString log = TakeLog().join('\n').remove("(anonymous namespace).");
    EXPECT_EQ(log, "[TaskShop] Task 'source' has been canceled.\n"
                   "[TaskShop] Task 'wait' has faulted. - with exception std::runtime_error: broken\n"
                   "[TaskShop] Task 'open' has completed, but with unsuccessful result. Error=Broken, Message=Broken.");
}

TEST(TaskLock, TellsTheCallerBeforeTheNextOneStarts) {
    Worker worker;
    TaskLock lock;
    for (const char* name : {"a", "b", "c"})
        worker.Hear(lock.Lock([&worker, name] { return worker.Write(name, 100ms); }));
    Play(1s);
    EXPECT_EQ(worker.done, "aa.bb!cc.");
    EXPECT_TRUE(lock.Lock([] { return TaskSource<int>().GetTask(); }).IsCancelled());
    EXPECT_EQ(ResultOf(lock.Lock([] {
                  TaskSource<int> answer;
                  answer.Set(7);
                  return answer.GetTask();
              })),
              7);
}

TEST(TaskLock, NeedsNoStackForManyThatEndAtOnce) {
    Worker worker;
    auto lock = std::make_unique<TaskLock>();
    TaskSource<void> gate;
    lock->Lock([&] { return gate.GetTask(); });
    for (int i = 0; i < 20'000; ++i)
        lock->Lock([&] { return worker.Write(".", 0ms); });
    gate.Set();
    EXPECT_EQ(worker.done.size(), 40'000);

    worker.done.clear();
    worker.Hear(lock->Lock([&] { return worker.Write("x", 1s); }));
    worker.Hear(lock->Lock([&] { return worker.Write("y", 1s); }));
    lock.reset();
    Play(2s);
    EXPECT_EQ(worker.done, "x!!x") << "what has begun goes on, but nobody hears of it";
}

TEST(ExclusiveTasks, KeepsApartWhatHasTheSameName) {
    Worker worker;
    ExclusiveTasks tasks;
    const auto write = [&](const QString& id, const char* text) {
        worker.Hear(tasks.RunExclusively(id, [&worker, text] { return worker.Write(text, 100ms); }));
    };
    write("one", "a");
    write("one", "c");
    write("two", "x");
    Play(1s);
    EXPECT_EQ(worker.done, "axa.cx.c.");

    worker.done.clear();
    for (size_t i = 0; i <= ExclusiveTasks::MaxExclusiveTasks; ++i)
        write(QString::number(i), "");
    EXPECT_EQ(worker.done, "!");
    EXPECT_EQ(TakeLog(), QStringList("[PreconditionsFail] Precondition Failed! Statement is not true. Too many "
                                     "exclusive tasks are created 256"));
    Play(1s);
    write("again", "");
    Play(1s);
    EXPECT_EQ(worker.done.size(), 258);
}

TEST(RetryHelper, WaitsLongerAndLonger) {
    const FrameClock clock;
    TaskShop shop{.failures = 9};
    RetryHelper retry("TaskShop.Open",
                      {.MaxRetries = 3, .InitialDelay = 1s, .RetryIntervalMultiplier = 2, .MaxRetryDelay = 3s});
    const auto result = retry.RunTask([&] { return shop.Open(); });
    while (!result.HasEnded())
        Frame();
    EXPECT_NEAR(clock.Now().count(), 6'000, 150);
    EXPECT_EQ(shop.attempts, 4);
    EXPECT_EQ(ResultOf(result).Error(), Fault::Broken);
    EXPECT_EQ(TakeLog(),
              QStringList({"[RetryHelper] TaskShop.Open: Failed, will retry in 1 seconds.  Error: Error=Broken, "
                           "Message=Broken.",
                           "[RetryHelper] TaskShop.Open: Faulted, will retry in 2 seconds. - with exception "
                           "std::runtime_error: no network",
                           "[RetryHelper] TaskShop.Open: Failed, will retry in 3 seconds.  Error: Error=Broken, "
                           "Message=Broken."}));
}

TEST(RetryHelper, CanBeHurriedAndStopped) {
    const FrameClock clock;
    TaskShop shop{.failures = 9};
    RetryHelper retry("TaskShop.Open", {.MaxRetries = INT32_MAX, .InitialDelay = 10s});
    const auto result = retry.RunTask([&] { return shop.Open(); });
    retry.ForceRetryNow(); // nothing waits yet
    Play(1s);
    EXPECT_EQ(shop.attempts, 1);
    retry.ForceRetryNow();
    Play(1s);
    EXPECT_EQ(shop.attempts, 2);
    retry.Stop();
    Play(20s);
    EXPECT_TRUE(result.HasEnded());
    EXPECT_EQ(shop.attempts, 3);
    EXPECT_EQ(TakeLog().size(), 2);

    EXPECT_TRUE(retry.RunTask([] { return TaskSource<Result<Fault>>().GetTask(); }).IsCancelled());
    RetryHelper("odd", {.InitialDelay = 0s, .RetryIntervalMultiplier = 1});
    EXPECT_EQ(TakeLog().size(), 2);
}
