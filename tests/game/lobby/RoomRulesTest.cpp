#include "game/lobby/RoomRules.h"

#include "game/lobby/TableFilterOption.h"
#include "game/player/CurrentUser.h"

#include <gtest/gtest.h>

namespace {

User Standing(int64_t chips, int32_t level, int64_t bought = 0) {
    User user;
    user.Chips = chips;
    user.Level = level;
    user.UserBoughtChips = bought;
    return user;
}

} // namespace

TEST(RoomRules, AdmitAndTellWhyNot) {
    const Room regular{{.RoomId = 1, .MinChips = 1000, .MinLevel = 10, .MinBoughtChips = 500}};
    Room strong = regular;
    strong.RejectRules = {{}, {RejectRuleKind::HighChips, {10, {}, 1'000'000, {}}}};
    Room weak = regular;
    weak.RejectRules = {{RejectRuleKind::HighSkill, {{}, 5, {}, 100}}};
    const Room vip{{.RoomId = 25, .MinChips = 1000, .MinLevel = 10, .MinBoughtChips = 500, .IsVip = true}};
    const Room vipByLevel{{.RoomId = 25, .MinChips = 1000, .MinLevel = 10, .IsVip = true}};
    const Room social{{.RoomId = 801, .MinChips = 1000}};
    const Room stars{{.RoomId = 23, .MinChips = 1000, .MinLevel = 10, .MinBoughtChips = 500}};
    struct Case {
        const Room& room;
        User user;
        RejectReason reason;
    };
    using enum RejectReason;
    const std::vector<Case> cases{
        {regular, Standing(999, 10), NotEnoughChips},
        {regular, Standing(999, 9), NotEnoughChipsAndLevel},
        {regular, Standing(1000, 9), NotEnoughLevel},
        {regular, Standing(1000, 9, 500), None},
        {strong, Standing(2'000'000, 12), TooGoodToPlay},
        {strong, Standing(2'000'000, 9, 500), None},
        {weak, Standing(50, 3), TooGoodToPlay},
        {weak, Standing(500, 3), NotEnoughChipsAndLevel},
        {vip, Standing(1000, 9, 500), None},
        {vip, Standing(1000, 9, 499), NotEnoughUserBoughtAndLevel},
        {vip, Standing(10, 10), NotEnoughChips},
        {vipByLevel, Standing(1000, 9), NotEnoughUserBought},
        {social, Standing(1000, 1), SocialPackageNotAvailable},
        {stars, Standing(1000, 10), NotEnoughUserBought},
        {stars, Standing(1000, 9, 500), NotEnoughLevel},
    };
    for (const Case& each : cases) {
        EXPECT_EQ(RoomRules::CanJoin(each.room, each.user, false), each.reason)
            << each.room.RoomId << ": " << each.user.Chips << ", level " << each.user.Level;
    }
    RiskyRoom risky;
    risky.MinChips = 100;
    risky.RejectRules = {{RejectRuleKind::HighSkill, {5, {}, 50'000, {}}}};
    EXPECT_EQ(RoomRules::CanJoin(risky, Standing(50'000, 1), false), None);
    EXPECT_EQ(RoomRules::CanJoin(risky, Standing(50'001, 1), false), TooGoodToPlay);
    risky.Bet = 500;
    EXPECT_EQ(RoomRules::GetFormattedPhylum(risky), "500:100:50000");
    risky.RejectRules.clear();
    EXPECT_EQ(RoomRules::GetFormattedPhylum(risky), "500:100:---");
    EXPECT_EQ(RoomRules::CanJoinTable(regular, None, 5000, Standing(1000, 10)), NotEnoughChips);

    CurrentUser paid;
    LoginResponse login;
    login.User = Standing(0, 10);
    login.User.UserId = "7";
    paid.Become(login);
    UserInfoUpdateResponse update;
    update.UserId = "7";
    update.Level = 10;
    update.Chips = 1000;
    paid.Update(update);
    EXPECT_EQ(paid.Chips, 0);
    EXPECT_EQ(RoomRules::CanJoin(regular, paid, false), None)
        << "the player has the chips, though the screen does not show them yet";
    for (const auto& [chips, reason] : {std::pair(4999, NotEnoughChips), {5000, SocialPackageNotAvailable}})
        EXPECT_EQ(RoomRules::CanJoinTable(social, SocialPackageNotAvailable, 5000, Standing(chips, 10)), reason);
}

TEST(TableFilterOption, LeavesToThePlayerWhatTheRoomDoesNotFix) {
    Room room{{.MaxCost = 10'000'000'000, .MinCost = 100, .BetSplit = {500, 3'000'000'000}}};
    room.RoomSpec = {.Help = 0, .Team = 2, .Incremental = 1, .VoiceChat = 2};
    TableFilterOption filter(room);
    EXPECT_EQ(filter.Bets,
              (std::vector<BetRange>{
                  {100, 10'000'000'000}, {100, 500}, {500, 3'000'000'000}, {3'000'000'000, 10'000'000'000}}));
    filter.Apply({7, ServerOption::False, ServerOption::True, ServerOption::True, ServerOption::False});
    const auto request = filter.ToRequest();
    EXPECT_EQ(request.Bet, 3);
    EXPECT_EQ(request.Inc, ServerOption::True);
    EXPECT_EQ(request.Help, ServerOption::True);
    EXPECT_EQ(request.Team, ServerOption::False);
    EXPECT_EQ(request.VoiceChat, ServerOption::Unknown) << "the player has no choice there";
    EXPECT_EQ(RoomSpecOption::HelpGame({}), (RoomSpecOption{true, true}));
}

TEST(CurrentUser, ShowsABalanceOnlyWhenItsAnimationHasRun) {
    CurrentUser user;
    LoginResponse login;
    login.User = Standing(500, 3);
    login.User.UserId = "7";
    login.User.LevelExperience = 90;
    login.User.RequiredExperienceForNextLevel = 100;
    user.Become(login);
    user.ProcessValues();
    EXPECT_EQ(user.Chips, 500) << "nothing is pending after a login";

    UserInfoUpdateResponse update;
    update.UserId = "8";
    user.Update(update);
    EXPECT_EQ(user.Unprocessed().Chips, 500) << "that update was about somebody else";
    update.UserId = "7";
    update.Chips = 800;
    update.Level = 4;
    update.levelReward = 50;
    update.LevelExperience = 20;
    update.RequiredExperienceForNextLevel = 200;
    user.Update(update);
    user.Update(update); // two screens apply the same push
    EXPECT_EQ(user.Chips, 500);
    EXPECT_TRUE(user.LevelUp().Show());
    EXPECT_EQ(user.UnprocessedLevelProgress()->GainedXp, 30);
    update.LevelExperience = 25;
    user.Update(update);
    EXPECT_EQ(user.UnprocessedLevelProgress()->PreviousXp, 90);
    EXPECT_EQ(user.UnprocessedLevelProgress()->GainedXp, 35) << "one animation for all";
    user.ProcessValues();
    user.LevelUpShown();
    EXPECT_EQ(user.Chips, 800);
    EXPECT_FALSE(user.LevelUp().Show());
}
