/*
 * Keeps the local player in step with the server. `Become` takes over the state from a login, and
 * the two `Update` methods then apply pushes. New balances wait in `_unprocessed` until the
 * `Process…` methods copy them to the shown fields, while level and experience gains collect in
 * `_levelUp` and `_levelProgress` until the screen clears them.
 */
#include "game/player/CurrentUser.h"

#include "game/messages/TournamentMessages.h"
#include "sdk/core/Saturated.h"

QString LoginTypeUtils::Value(LoginType type) {
    switch (type) {
    case LoginType::Guest:
        return "guest";
    case LoginType::Facebook:
    case LoginType::TestUser:
        return "facebook";
    case LoginType::Apple:
        return "apple";
    }
    return "";
}

std::optional<LoginType> LoginTypeUtils::TypeForValue(const QString& text) {
    // `TestUser` is left out because it shares the text "facebook", so that text reads back as
    // `Facebook`.
    for (const LoginType type : {LoginType::Guest, LoginType::Facebook, LoginType::Apple}) {
        if (text == Value(type))
            return type;
    }
    return std::nullopt;
}

// What was known before the login stays; the balances are the server's, shown ones and pending ones.
void CurrentUser::Become(const LoginResponse& login) {
    static_cast<User&>(*this) = login.User;
    Config = login.UserConfig;
    // Reads the fields that the assignment to `User` has just filled, so it must come after it.
    _unprocessed = {Chips, Tickets, SilverKeys, GoldKeys};
    _levelUp = {Level, Level, 0};
    _levelProgress.reset();
}

void CurrentUser::Logout() { *this = {}; }

void CurrentUser::Update(const UserInfoUpdateResponse& update) {
    // Without the test for an empty id, a push with an empty id would match while nobody is logged
    // in.
    if (UserId.isEmpty() || update.UserId != UserId)
        return;
    _unprocessed = {update.Chips, update.Tickets, update.SilverKeys, update.GoldKeys};
    // `StartLevel` stays behind, which makes `Show()` true until `LevelUpShown` evens the two.
    Level = _levelUp.EndLevel = update.Level;
    ExpPercentage = update.Exp;
    UserBoughtChips = update.UserBoughtChips;
    AddExperience(update.LevelExperience, update.RequiredExperienceForNextLevel, update.levelReward);
    NextLevelPrize = update.NextLevelPrize;
}

void CurrentUser::Update(const TournamentUserInfoUpdateResponse& update) {
    if (UserId.isEmpty() || update.UserId != UserId)
        return;
    // A push without tournament details says nothing about tickets. The whole struct is rebuilt,
    // so the pending count is carried over.
    const int64_t tickets = update.TournamentDetail ? update.TournamentDetail->BalanceMoney : _unprocessed.Tickets;
    _unprocessed = {update.Chips, tickets, update.SilverKeys, update.GoldKeys};
    SilverKeys = update.SilverKeys;
    GoldKeys = update.GoldKeys;
    Level = _levelUp.EndLevel = update.Level;
    ExpPercentage = update.Exp;
    AddExperience(update.LevelExperience, update.RequiredExperienceForNextLevel, update.LevelReward);
    NextLevelPrize = update.NextLevelPrize;
}

void CurrentUser::AddExperience(int64_t experience, int64_t required, int64_t levelReward) {
    const bool isNewLevel = levelReward >= 1 && _levelUp.Reward == 0;
    // Experience starts afresh with each level, so the old level's requirement is added back. From
    // 80 of 100 to 30 in the next level: 30 - 80 + 100 = 50 gained.
    const int64_t gained = Saturated::Sum(Saturated::Difference(experience, LevelExperience),
                                          isNewLevel ? RequiredExperienceForNextLevel : 0);
    if (isNewLevel)
        _levelUp.Reward = levelReward;
    // The first unseen gain fixes where the animation starts, later ones only add to it. This
    // needs the old values, so the fields are overwritten last.
    if (gained != 0 && !_levelProgress)
        _levelProgress = {LevelExperience, 0, isNewLevel ? RequiredExperienceForNextLevel : required};
    if (gained != 0) {
        _levelProgress->CurrentXp = experience;
        _levelProgress->CurrentRequiredXp = required;
        _levelProgress->GainedXp = Saturated::Sum(_levelProgress->GainedXp, gained);
    }
    LevelExperience = experience;
    RequiredExperienceForNextLevel = required;
}

void CurrentUser::ProcessValues() {
    ProcessChips();
    ProcessTickets();
}
