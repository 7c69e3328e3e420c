/*
 * Follows the games that a login grants to WatchAndPlayController: it starts with 3, each pass of
 * the loop uses up one, and the third leaves the offer inactive. A new login sets the number
 * afresh, and a logout ends the offer.
 */
#include "game/lobby/WatchAndPlayController.h"

#include "game/player/CurrentUser.h"

#include <gtest/gtest.h>

TEST(WatchAndPlay, EachLoginTellsAnewHowManyGamesAreLeft) {
    LoginEvents login;
    const CurrentUser user;
    WatchAndPlayController watchAndPlay(login, user);
    LoginResponse answer;
    answer.WatchAndPlayRoom = {.Active = true, .Rules = {.ButtonVisibilityThreshold = 900}, .RemainingPlayCount = 3};
    login.loggedIn.Raise(answer);
    for (const bool isLeft : {true, true, false}) {
        watchAndPlay.OnWatched();
        // Two rounds start in a pass, yet just one game is used.
        watchAndPlay.OnRoundStarted(true);
        watchAndPlay.OnRoundStarted(false);
        EXPECT_FALSE(watchAndPlay.IsGameDue());
        EXPECT_EQ(watchAndPlay.IsWatchAndPlayActive(), isLeft);
    }
    answer.WatchAndPlayRoom.RemainingPlayCount = 1; // the connection was lost, and a new day has begun
    login.loggedIn.Raise(answer);
    EXPECT_TRUE(watchAndPlay.IsWatchAndPlayActive());
    login.loggedOut.Raise();
    EXPECT_FALSE(watchAndPlay.IsWatchAndPlayActive());
}
