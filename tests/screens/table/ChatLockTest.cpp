#include "screens/table/talk/ChatLock.h"

#include "game/messages/TableMessages.h"
#include "game/social/SocialPackageManager.h"
#include "game/store/Shopper.h"

TEST(ChatLock, ClosesAWhileAfterAGame) {
    const FrameClock clock;
    Shopper player("");
    player.LogIn();
    player.client.game.Resume(); // the menu does this in the game
    const SocialPackageManager& package = player.client.package;
    ASSERT_TRUE(Shopper::PlayUntil([&] { return package.IsReady(); }));
    const std::chrono::seconds allowed(package.PackageInfo().in_game_chat_restriction_timer_in_seconds);
    ASSERT_GT(allowed, 0s);

    ChatLock lock(player.client);
    int ends = 0;
    lock.timeIsUp.Subscribe(player.lifetime, [&] { ++ends; });
    Play(allowed - 1s);
    EXPECT_FALSE(lock.IsLocked());
    Play(2s);
    EXPECT_TRUE(lock.IsLocked());
    player.standin.games.TellAll(GameStartResponse());
    Play(allowed + 1s);
    EXPECT_FALSE(lock.IsLocked()) << "the chat is open during a game";
    player.standin.games.TellAll(GameResultResponse());
    Play(allowed / 2);
    const Task<bool> trial = player.client.package.ApplyTrial();
    ASSERT_TRUE(Shopper::PlayUntil([&] { return trial.HasEnded(); }));
    Play(allowed);
    EXPECT_FALSE(lock.IsLocked()) << "the player has the Social Pack now";
    EXPECT_EQ(ends, 1);
    TakeLog();
}
