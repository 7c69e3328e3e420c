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

TEST(Timer, CountsSecondsInStepWithAllOthers) {
    FrameClock clock;
    Timer early;
    Timer late;
    std::vector<int> frames;
    int frame = 0;
    early.EachSecond([&] { frames.push_back(frame); });
    Frame(700ms);
    late.EachSecond([&] { frames.push_back(frame); });
    for (frame = 1; frame <= 140; ++frame)
        Frame(16ms);
    ASSERT_EQ(frames.size(), 4u);
    EXPECT_EQ(frames[0], frames[1]);
    EXPECT_EQ(frames[2], frames[3]);
    EXPECT_NE(frames[1], frames[2]);
}
