#include "engine/ScreenTest.h"
#include "engine/kit/ButtonView.h"
#include "engine/kit/WheelView.h"

#include <QQmlComponent>

namespace {

class WheelTest : public ScreenTest {
protected:
    explicit WheelTest(int cards = 5) {
        QQmlComponent component(&engine);
        component.setData(R"(
            import QtQuick
            import Okey.Engine
            WheelView {
                id: wheel
                property int count
                width: 1920
                height: 600
                radius: 600
                Repeater {
                    model: wheel.count
                    ButtonView { width: 300; height: 400 }
                }
            })",
                          {});
        wheel.reset(qobject_cast<WheelView*>(component.createWithInitialProperties({{"count", cards}})));
        stage.Place(*wheel, Layer::UI, 0);
        Frame();
    }
    ~WheelTest() override { wheel.reset(); }

    void Drag(double way, int moves = 10, std::chrono::milliseconds rest = 0ms) {
        const QPointF start(640, 200);
        finger.Press(start);
        for (int i = 1; i <= moves; ++i) {
            finger.Move(start + QPointF(way * i / moves, 0));
            Frame();
        }
        Play(rest);
        finger.Release();
    }

    std::unique_ptr<WheelView> wheel;
};

struct WheelOfTwo : WheelTest {
    WheelOfTwo() : WheelTest(2) {}
};

} // namespace

TEST_F(WheelTest, SettlesOnACard) {
    EXPECT_EQ(wheel->Current(), 0);
    Drag(-300);
    Play(2s);
    EXPECT_EQ(wheel->Current(), 1);
    Drag(-1200);
    Play(2s);
    EXPECT_EQ(wheel->Current(), 2) << "a flick goes one card further at most";
    Drag(60);
    Play(2s);
    EXPECT_EQ(wheel->Current(), 2) << "the finger has not moved far enough";
    const Task<void> moved = wheel->MoveTo(-1);
    Play(2s);
    EXPECT_EQ(wheel->Current(), 4) << "the wheel has no end";
    EXPECT_TRUE(moved.HasEnded());
}

TEST_F(WheelTest, NoCardBlinksOutWhileItTurns) {
    finger.Press(QPointF(640, 200));
    for (int way = 0; way <= 300; way += 15) {
        finger.Move(QPointF(640 - way, 200));
        for (const QQuickItem* card : wheel->childItems())
            EXPECT_TRUE(card->isVisible() || card->inherits("QQuickRepeater")) << way;
    }
    finger.Release();
}

TEST_F(WheelTest, AFlickGoesFurtherThanASlowFinger) {
    Drag(-180, 2, 200ms);
    Play(2s);
    EXPECT_EQ(wheel->Current(), 0) << "the finger had rested before it let go";
    for (int moves = 2; moves > 0; --moves) { // a slow device hears only where it ends
        Drag(-180, moves);
        Play(2s);
        EXPECT_EQ(wheel->Current(), 3 - moves);
    }
    finger.Press(QPointF(640, 200)); // long after the last flick
    Frame();
    finger.Move(QPointF(540, 200));
    Frame();
    finger.Release();
    Play(2s);
    EXPECT_EQ(wheel->Current(), 3);
}

TEST_F(WheelTest, ATapDoesNotLeaveItBetweenTwoCards) {
    wheel->MoveTo(1);
    Play(100ms);
    finger.Tap(*wheel->childItems().front());
    Play(2s);
    const QQuickItem& front = *wheel->childItems().at(wheel->Current());
    EXPECT_EQ(front.x() + front.width() / 2, wheel->width() / 2);
}

TEST_F(WheelTest, ATapPressesTheCard) {
    int taps = 0;
    auto* card = qobject_cast<ButtonView*>(wheel->childItems().front());
    card->pressed.Subscribe(clock.lifetime, [&] { ++taps; });
    finger.Tap(*card);
    EXPECT_EQ(taps, 1);
    Drag(-300);
    EXPECT_EQ(taps, 1) << "that was a drag";
}

TEST_F(WheelOfTwo, ShowsBoth) {
    const auto way = [this] { return wheel->childItems().at(1)->x() - wheel->childItems().at(0)->x(); };
    const double apart = way();
    EXPECT_GT(apart, 300);
    Drag(-300);
    Play(2s);
    EXPECT_EQ(wheel->Current(), 1);
    EXPECT_NEAR(way(), apart, 1);
}
