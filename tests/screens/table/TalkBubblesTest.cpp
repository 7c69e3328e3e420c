#include "screens/table/talk/TalkBubbles.h"

#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

QStringList TextsOf(const TalkBubbles& bubbles) {
    QStringList texts;
    for (const TalkBubble& each : bubbles.Shown())
        texts.append(QString::number(each.Place) + each.Text);
    return texts;
}

} // namespace

TEST(TalkBubbles, BreakAndEndTheirText) {
    EXPECT_EQ(TalkBubbles::Wrap("a bb ccc dddd eeeee ffffff"), "a bb ccc dddd\neeeee ffffff");
    EXPECT_EQ(TalkBubbles::Wrap("Have a good game, everybody!"), "Have a good\ngame, everybody!");
    EXPECT_EQ(TalkBubbles::Wrap(QString(60, 'x')), QString(50, 'x') + "...");
    EXPECT_EQ(TalkBubbles::Wrap(QString(49, 'x') + "😀 and more"), QString(49, 'x') + "...")
        << "an emoji is not cut in half";
    EXPECT_EQ(TalkBubbles::Wrap("  "), "");
}

TEST(TalkBubbles, ComeOneByOneAndNeverInThePlayersTurn) {
    const FrameClock clock;
    bool isMyTurn = false;
    TalkBubbles bubbles([&] { return isMyTurn; });
    bubbles.Add({1, "a"});
    bubbles.Add({1, "b"});
    bubbles.Add({-1, "c"});
    EXPECT_EQ(TextsOf(bubbles), QStringList({"-1c", "1a"}));
    Play(3'600ms);
    EXPECT_EQ(TextsOf(bubbles), QStringList({"1b"}));

    isMyTurn = true;
    bubbles.Add({2, "d"});
    EXPECT_EQ(TextsOf(bubbles), QStringList({"1b"})) << "a bubble that is already shown stays";
    Play(3'600ms);
    EXPECT_EQ(TextsOf(bubbles), QStringList());
    isMyTurn = false;
    bubbles.Refresh();
    EXPECT_EQ(TextsOf(bubbles), QStringList({"2d"}));
    bubbles.Hide();
    EXPECT_EQ(TextsOf(bubbles), QStringList());
}

TEST(TalkBubbles, ThoseWhoWatchAreReadLater) {
    const FrameClock clock;
    TalkBubbles bubbles([] { return false; });
    for (const auto& [hidden, shown] : {std::pair(2'500ms, 2'000ms), std::pair(5'000ms, 0ms)}) {
        bubbles.Add({1, "a"});
        bubbles.SetSeen(false);
        EXPECT_EQ(TextsOf(bubbles), QStringList()) << "the bubble goes with its seat";
        bubbles.Add({-1, "b"});
        bubbles.Add({1, "c"});
        Play(hidden);
        bubbles.SetSeen(true);
        EXPECT_EQ(TextsOf(bubbles), shown > 0ms ? QStringList({"-1b", "1c"}) : QStringList("1c"));
        Play(shown + 100ms);
        EXPECT_EQ(TextsOf(bubbles), QStringList("1c"));
        Play(4s);
    }
}
