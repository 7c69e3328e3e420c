#include "game/player/CurrentUser.h"
#include "game/messages/TournamentMessages.h"

#include <gtest/gtest.h>

namespace {

struct Gain {
    int64_t Experience;
    int64_t Required; // for the next level
    int64_t Reward = 0;
};

template <class Update> void Apply(CurrentUser& user, Gain gain, const QString& userId = "7") {
    Update update;
    update.UserId = userId;
    update.Level = user.Level + (gain.Reward > 0 ? 1 : 0);
    update.LevelExperience = gain.Experience;
    update.RequiredExperienceForNextLevel = gain.Required;
    if constexpr (requires { update.levelReward; })
        update.levelReward = gain.Reward;
    else
        update.LevelReward = gain.Reward;
    user.Update(update);
}

// Level 3, with 90 of the 100 points that the next one needs.
CurrentUser Beginner() {
    LoginResponse login;
    login.User.UserId = "7";
    login.User.Level = 3;
    login.User.Tickets = 5;
    login.User.LevelExperience = 90;
    login.User.RequiredExperienceForNextLevel = 100;
    CurrentUser user;
    user.Become(login);
    return user;
}

template <class Update> void ExpectProgress() {
    using Numbers = std::array<int64_t, 5>;
    const struct {
        std::vector<Gain> gains;
        Numbers progress; // before and after, what was and is required, the gain of all
        int32_t levels;
        int64_t reward;
    } cases[] = {{{{90, 100}}, {}, 0, 0},
                 {{{95, 100}}, {90, 95, 100, 100, 5}, 0, 0},
                 {{{95, 120}}, {90, 95, 120, 120, 5}, 0, 0},
                 {{{95, 100}, {99, 100}}, {90, 99, 100, 100, 9}, 0, 0},
                 {{{20, 200, 50}}, {90, 20, 100, 200, 30}, 1, 50},
                 {{{0, 200, 50}}, {90, 0, 100, 200, 10}, 1, 50},
                 {{{95, 100}, {20, 200, 50}}, {90, 20, 100, 200, 30}, 1, 50},
                 {{{20, 200, 50}, {20, 200}}, {90, 20, 100, 200, 30}, 1, 50}};
    for (const auto& [gains, expected, levels, reward] : cases) {
        CurrentUser user = Beginner();
        for (const Gain& gain : gains)
            Apply<Update>(user, gain);
        const LevelProgressData seen = user.UnprocessedLevelProgress().value_or(LevelProgressData());
        EXPECT_EQ(
            Numbers({seen.PreviousXp, seen.CurrentXp, seen.PreviousRequiredXp, seen.CurrentRequiredXp, seen.GainedXp}),
            expected);
        EXPECT_EQ(user.UnprocessedLevelProgress().has_value(), expected != Numbers());
        EXPECT_EQ(user.LevelUp().EndLevel - user.LevelUp().StartLevel, levels);
        EXPECT_EQ(user.LevelUp().Reward, reward);

        user.ClearUnprocessedExp(); // it has been seen
        user.LevelUpShown();
        const Gain& last = gains.back();
        const Gain next{5, 999, 60};
        Apply<Update>(user, next, "8");
        EXPECT_FALSE(user.UnprocessedLevelProgress()) << "another player's";
        Apply<Update>(user, next);
        EXPECT_EQ(user.UnprocessedLevelProgress()->GainedXp, last.Required - last.Experience + 5);
        EXPECT_EQ(user.LevelUp().Reward, 60);
    }
}

} // namespace

TEST(CurrentUser, SeesEachGainOnceAndAllTogether) {
    ExpectProgress<UserInfoUpdateResponse>();
    ExpectProgress<TournamentUserInfoUpdateResponse>();
}

TEST(CurrentUser, HasHisTicketsAndKeysAtATournament) {
    CurrentUser user = Beginner();
    TournamentUserInfoUpdateResponse update;
    update.UserId = "7";
    update.Chips = 800;
    update.SilverKeys = 2;
    update.GoldKeys = 3;
    user.Update(update);
    EXPECT_EQ(user.Unprocessed().Tickets, 5) << "nothing was said of them";
    EXPECT_EQ(user.SilverKeys, 2);
    EXPECT_EQ(user.GoldKeys, 3) << "new keys are shown at once, without an animation";
    update.TournamentDetail.emplace().BalanceMoney = 9;
    user.Update(update);
    EXPECT_EQ(user.Tickets, 5);
    user.ProcessValues();
    EXPECT_EQ(user.Tickets, 9);
    EXPECT_EQ(user.Chips, 800);
}

TEST(CurrentUser, BecomesWhatTheServerTells) {
    const auto told = [](auto update) {
        update.UserId = "7";
        update.Chips = 800;
        update.SilverKeys = 2;
        update.GoldKeys = 3;
        update.Level = 4;
        update.Exp = 15;
        update.LevelExperience = 30;
        update.RequiredExperienceForNextLevel = 200;
        update.NextLevelPrize = 5'000;
        CurrentUser user = Beginner();
        user.Update(update);
        const auto& [chips, tickets, silverKeys, goldKeys] = user.Unprocessed();
        return QString("%1 %2 %3 %4, level %5 up to %6: %7 %")
                   .arg(chips)
                   .arg(tickets)
                   .arg(silverKeys)
                   .arg(goldKeys)
                   .arg(user.Level)
                   .arg(user.LevelUp().EndLevel)
                   .arg(user.ExpPercentage)
               + QString(", %1 of %2 for %3, bought %4")
                     .arg(user.LevelExperience)
                     .arg(user.RequiredExperienceForNextLevel)
                     .arg(user.NextLevelPrize)
                     .arg(user.UserBoughtChips);
    };
    EXPECT_EQ(told(UserInfoUpdateResponse{.Tickets = 6, .UserBoughtChips = 70}),
              "800 6 2 3, level 4 up to 4: 15 %, 30 of 200 for 5000, bought 70");
    EXPECT_EQ(told(TournamentUserInfoUpdateResponse()),
              "800 5 2 3, level 4 up to 4: 15 %, 30 of 200 for 5000, bought 0");
}
