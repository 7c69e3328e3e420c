#include "app/Journey.h"

#include <QRegularExpression>

namespace {

// The pump sleeps for as long as it does in play, and what comes meanwhile finds it asleep.
class Rest : public Journey, IFramePump {
protected:
    Rest() { application.clock.SetPump(this); }
    ~Rest() override { application.clock.SetPump(nullptr); }

    std::chrono::milliseconds Slept() const override { return _slept; }
    void Wake() override {}

    void Pass(std::chrono::milliseconds length) {
        for (const auto end = application.clock.Now() + length; application.clock.Now() < end;) {
            _slept += step;
            QCoreApplication::processEvents();
            if (_slept >= std::min(application.clock.TimeToWork(), longestSleep))
                WakeUp();
        }
    }
    void WakeUp() {
        ++frames;
        Frame(std::exchange(_slept, 0ms));
    }
    // The seconds that a sign in the menu counts down.
    int SecondsLeft() {
        static const QRegularExpression time("(\\d+):(\\d\\d):(\\d\\d)$");
        for (const QQuickItem* item : FindAll<QQuickItem>(Root()))
            if (const auto match = time.match(item->property("text").toString()); match.hasMatch())
                return (match.captured(1).toInt() * 60 + match.captured(2).toInt()) * 60 + match.captured(3).toInt();
        return 0;
    }

    int frames = 0;

private:
    static constexpr auto step = 16ms;
    static constexpr auto longestSleep = 200ms;

    std::chrono::milliseconds _slept{};
};

} // namespace

TEST_F(Rest, AllGoesOnWhileThePumpSleeps) {
    Pass(5s); // all has come
    frames = 0;
    const int before = SecondsLeft();
    EXPECT_GT(before, 0);
    Pass(20s);
    EXPECT_LE(frames, 20 * 15) << "somebody keeps the menu awake";
    EXPECT_NEAR(before - SecondsLeft(), 20, 1);

    application.OnPaused(true);
    application.OnPaused(false);
    Frame(60s);
    Pass(1s);
    EXPECT_NEAR(before - SecondsLeft(), 81, 1);
    EXPECT_TRUE(application.client.game.IsConnected());

    Pass(5s + 100ms);
    application.standin.games.DropConnections();
    Pass(1s);
    ASSERT_TRUE(Sees<MessageView>());
    TapMainAnswer();
    Pass(5s);
    EXPECT_TRUE(Sees<MainView>() && application.client.game.IsConnected());
    EXPECT_FALSE(Sees<MessageView>());
}
