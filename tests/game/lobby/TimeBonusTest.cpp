/*
 * Follows the chest countdown of TimeBonusHelper on a clock moved by hand, and the daily count of
 * PlayedGames. The countdown has two phases: a wait with reward 0 that runs on without a game,
 * then one with the reward that runs only between StartTimeBonusPhase and StopTimeBonusTimer.
 * OnFinishCurrentPhase is raised when the first gives way to the second, not when the second runs
 * out.
 */
#include "game/lobby/TimeBonusHelper.h"

#include "game/lobby/PlayedGames.h"
#include "sdk/core/threading/TimeUtil.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

TEST(TimeBonusHelper, CountsWhileThePlayerPlays) {
    FrameClock clock;
    GameService game;
    TimeBonusHelper bonus(game);
    int finished = 0;
    bonus.OnFinishCurrentPhase.Subscribe(bonus.lifetime, [&] { ++finished; });

    bonus.StartTimeBonusPhase(); // before any login
    bonus.PhaseForBonusChest(LoginResponse().BonusChestStatus);
    EXPECT_FALSE(bonus.Phase()) << "no server has spoken of a chest";
    bonus.PhaseForBonusChest(BonusChestStatus{.RemainingTime = 30, .BonusChestWait = BonusChestWait{2'500, 600}});
    bonus.StopTimeBonusTimer(); // the waiting goes on between the games
    EXPECT_EQ(bonus.Phase()->Reward, 0);
    clock.Advance(29s);
    EXPECT_EQ(bonus.Phase()->Representation(), "00:01");
    clock.Advance(1s);
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(bonus.Phase()->Reward, 2'500);

    clock.Advance(60s); // no game
    EXPECT_EQ(bonus.Phase()->Seconds(), 600);
    bonus.StartTimeBonusPhase();
    // A second start must not make time count twice: 600 less the 100 seconds played is 500, and
    // the 100 seconds after the stop take nothing off.
    bonus.StartTimeBonusPhase();
    clock.Advance(100s);
    bonus.StopTimeBonusTimer();
    clock.Advance(100s);
    EXPECT_EQ(bonus.Phase()->Seconds(), 500);
    bonus.StartTimeBonusPhase();
    clock.Advance(500s);
    EXPECT_EQ(bonus.Phase()->Seconds(), 0) << "ready to collect";
    EXPECT_EQ(finished, 1);
}

TEST(TimeBonusHelper, AWaitOfNoTimeIsOverAtOnce) {
    const FrameClock clock;
    GameService game;
    TimeBonusHelper bonus(game);
    // With no time to wait, the event is raised inside PhaseForBonusChest, as the clock never
    // moves here. The start made in this handler must hold for the new phase, or IsRunning would
    // be false below.
    bonus.OnFinishCurrentPhase.Subscribe(bonus.lifetime, [&] { bonus.StartTimeBonusPhase(); }); // as during a game
    for (const int32_t wait : {0, -5}) {
        bonus.PhaseForBonusChest(BonusChestStatus{.RemainingTime = wait, .BonusChestWait = BonusChestWait{2'500, 600}});
        EXPECT_EQ(bonus.Phase()->Reward, 2'500);
        EXPECT_EQ(bonus.Phase()->Seconds(), 600);
        EXPECT_TRUE(bonus.Phase()->IsRunning());
    }
}

TEST(PlayedGames, CountsFromTheFirstGameOfADay) {
    Prefs prefs("");
    constexpr int64_t morning = 1'700'000'000;
    constexpr int64_t day = 86'400;
    // A day lasts 86'400 seconds from its first game, whatever the calendar says: one second
    // before that is still game 3, and the full day starts again at 1.
    for (const auto& [time, count] : {std::pair(morning, 1),
                                      {morning + 60, 2},
                                      {morning + day - 1, 3},
                                      {morning + day, 1},
                                      {morning + day + 5, 2},
                                      {morning, 1}}) { // the clock was ahead
        TimeUtil::Override(TimeUtil::TimestampToDateTime(time));
        PlayedGames::AddOne(prefs);
        EXPECT_EQ(PlayedGames::Count(prefs), count);
    }
    // The override outlives the test, so it is taken back here.
    TimeUtil::Override({});
}
