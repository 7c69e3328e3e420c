#include "sdk/core/Timer.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

TEST(Timer, RepeatsUntilItIsCancelledEvenByItself) {
    FrameClock clock;
    Timer timer;
    int count = 0;
    timer.Repeat(100ms, [&] {
        if (++count == 3)
            timer.Cancel();
        if (count == 2)
            throw std::runtime_error("of no importance to the next time");
    });
    EXPECT_EQ(count, 0);
    Frame(99ms);
    EXPECT_EQ(count, 0);
    for (int i = 0; i < 10; ++i)
        Frame(100ms);
    EXPECT_EQ(count, 3);

    timer.Repeat(1s, [&] { count += 10; });
    timer.Start(500ms, [&] { ++count; }); // in its place
    Frame(5s);
    Frame(5s);
    EXPECT_EQ(count, 4);
    TakeLog();
}
