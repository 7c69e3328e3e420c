#include "game/social/Catalogues.h"

#include "game/foundation/web/ContentCalls.h"
#include "game/messages/ProfileMessages.h"

FramesManager::FramesManager(Prefs& prefs, WebService& web)
    : Catalogue(prefs, web, WebCalls::Frames, "PrefKeyFramesVersionHash", "PrefKeyFrames") {}

GiftsManager::GiftsManager(Prefs& prefs, WebService& web)
    : Catalogue(prefs, web, WebCalls::Gifts, "PrefKeyGiftsVersionHash", "PrefKeyGifts") {}

AchievementsManager::AchievementsManager(GameService& game, Prefs& prefs, WebService& web)
    : Catalogue(prefs, web, WebCalls::Achievements, "PrefKeyAchievementsVersionHash", "PrefKeyAchievements") {
    game.On<CompletedAchievementResponse>(lifetime, [this](const CompletedAchievementResponse& completed) {
        if (const Achievement* achievement = GetAchievement(completed.Id))
            OnAchievementCompleted.Raise(*achievement);
    });
}

Catalogues::Catalogues(LoginEvents& login, GameService& game, Prefs& prefs, WebService& web)
    : gifts(prefs, web),
      achievements(game, prefs, web),
      frames(prefs, web) {
    login.webLoggedIn.Subscribe(lifetime, [this](const WebLoginResponse& answer) {
        if (!answer.status)
            return;
        gifts.SetHash(answer.assets.gift.hash);
        achievements.SetHash(answer.assets.achievement.hash);
        frames.SetHash(answer.assets.frame.hash);
    });
    login.loggedIn.Subscribe(lifetime, [this](const LoginResponse&) {
        gifts.Refresh();
        achievements.Refresh();
        frames.Refresh();
    });
}
