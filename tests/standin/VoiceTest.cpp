#include "game/social/VoiceChat.h"
#include "standin/game/GameServer.h"
#include "standin/platform/SimulatedVoice.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

#include <random>

namespace {

class HangingVoice : public SimulatedVoice {
public:
    using SimulatedVoice::SimulatedVoice;

    Task<bool> Start(QString name) override {
        return startHangs ? _start.GetTask() : SimulatedVoice::Start(std::move(name));
    }
    Task<void> Stop() override {
        const Task<void> stop = SimulatedVoice::Stop();
        return stopHangs ? _stop.GetTask() : stop;
    }

    bool startHangs = false;
    bool stopHangs = false;

private:
    TaskSource<bool> _start;
    TaskSource<void> _stop;
};

struct VoiceTest : testing::Test {
    FrameClock clock;
    AccountStore accounts;
    GameServer games{accounts, {.Seed = 2}};
    HangingVoice engine{games};
    VoiceChat chat{engine};
};

} // namespace

TEST_F(VoiceTest, AStartEndsWithItsTable) {
    std::mt19937 random(7);
    const auto wait = [&](int longest) {
        for (auto rest = static_cast<int>(random() % static_cast<unsigned>(longest)); rest > 0; rest -= 50)
            Frame(50ms);
    };
    for (int table = 1; table <= 100; ++table) {
        chat.Enter("5", QString::number(table));
        wait(2'500);
        chat.Leave();
        wait(400);
    }
    Play(2s);
    EXPECT_FALSE(engine.IsStarted());
    EXPECT_EQ(engine.Channel(), "");
    EXPECT_EQ(chat.State(), VoiceState::Off);
    chat.Enter("5", "101");
    Play(3s);
    EXPECT_EQ(chat.State(), VoiceState::Connected);
    EXPECT_EQ(engine.Channel(), "101");
}

TEST_F(VoiceTest, AnEngineThatHangsIsTriedAgain) {
    int failures = 0;
    chat.failed.Subscribe(chat.lifetime, [&] { ++failures; });
    engine.startHangs = true;
    chat.Enter("5", "1");
    Play(25s);
    EXPECT_EQ(failures, 1);
    EXPECT_EQ(chat.State(), VoiceState::Off);
    TakeLog();

    engine.startHangs = false;
    engine.stopHangs = true;
    chat.Enter("5", "1");
    Play(3s);
    EXPECT_EQ(engine.Channel(), "1");
    chat.Leave();
    chat.Enter("5", "2");
    Play(25s);
    EXPECT_EQ(engine.Channel(), "2");
    EXPECT_EQ(failures, 1);
}
