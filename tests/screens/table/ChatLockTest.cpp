#include "screens/table/talk/ChatLock.h"

#include "game/messages/TableMessages.h"
#include "game/social/SocialPackageManager.h"
#include "game/store/Shopper.h"
#include "sdk/core/threading/TimeUtil.h"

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
    player.standin.web.server.spoil = [](HttpResponse& answer) { answer.delay = 1s; };
    const Task<bool> trial = player.client.package.ApplyTrial();
    ASSERT_TRUE(Shopper::PlayUntil([&] { return trial.HasEnded(); }));
    player.standin.games.TellAll(GameResultResponse()); // before the service has told of the pack
    Play(allowed + 1s);
    EXPECT_FALSE(lock.IsLocked()) << "the player has the Social Pack now";
    EXPECT_EQ(ends, 1);
    TakeLog();
}

TEST(ChatLock, ClosesAWhileAfterTheEndOfTheSocialPack) {
    const FrameClock clock;
    for (const bool isPlaying : {false, true}) {
        Shopper player("", Shop::Ask, {{{"player", "package"}, "ending"}});
        player.LogIn();
        player.client.game.Resume();
        const SocialPackageManager& package = player.client.package;
        ASSERT_TRUE(Shopper::PlayUntil([&] { return package.IsUserSocialPackageActive(); }));
        const ChatLock lock(player.client);
        player.standin.games.TellAll(GameStartResponse());
        Play(1s);
        if (!isPlaying)
            player.standin.games.TellAll(GameResultResponse());
        TimeUtil::Override(TimeUtil::CurrentDateTime().addSecs(61)); // for the service
        ASSERT_TRUE(Shopper::PlayUntil([&] { return !package.IsUserSocialPackageActive(); }, 2min));
        EXPECT_FALSE(lock.IsLocked());
        Play(std::chrono::seconds(package.PackageInfo().in_game_chat_restriction_timer_in_seconds) + 1s);
        EXPECT_EQ(lock.IsLocked(), !isPlaying);
        TimeUtil::Override({});
    }
    TakeLog();
}
