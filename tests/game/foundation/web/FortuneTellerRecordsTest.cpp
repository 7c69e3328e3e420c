#include "game/foundation/web/FortuneTellerRecords.h"
#include "sdk/core/json/Json.h"
#include "sdk/core/json/JsonRecord.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

template <class Response> auto ModelOf(const QByteArray& json) {
    return JsonRecord::Read<Response>(*Json::Deserialize(json).As<JsonObject>()).ToModel();
}

using Reward = std::optional<FortuneTellerRewardModel>;

} // namespace

TEST(FortuneTellerRecordsTest, TheStateComesFromTheServerAndTheStep) {
    const FrameClock clock;
    struct Case {
        int state;
        int step;
        FortuneTellerUserState expected;
    };
    for (const Case& each :
         {Case{1, 25, FortuneTellerUserState::OnStep5OrMultipliers},
          Case{1, 26, FortuneTellerUserState::OnGameCompleted}, Case{1, 24, FortuneTellerUserState::OnRegularStep},
          Case{1, 0, FortuneTellerUserState::OnStep5OrMultipliers}, Case{2, 3, FortuneTellerUserState::OnRetry},
          Case{3, 3, FortuneTellerUserState::OnCooldownPeriodNotPurchased},
          Case{5, 3, FortuneTellerUserState::OnCooldownPeriodPurchaseCompleted},
          Case{7, 3, FortuneTellerUserState::OnGameCompleted},
          Case{8, 3, FortuneTellerUserState::OnLobbyNotParticipated}}) {
        FortuneTellerDetailsResponse details;
        details.user_state = static_cast<UserServerState>(each.state);
        details.current_step = each.step;
        EXPECT_EQ(details.ToModel()->UserState, each.expected) << each.state << " at step " << each.step;
    }
}

TEST(FortuneTellerRecordsTest, NothingIsNoCupAndNotTheFirst) {
    const FrameClock clock;
    for (const auto& [json, expected] : {std::pair(R"({"selected_index": null})", -1),
                                         {"{}", -1},
                                         {R"({"selected_index": 0})", 0},
                                         {R"({"selected_index": 2})", 2}})
        EXPECT_EQ(ModelOf<FortuneTellerDetailsResponse>(json)->SelectedIndex, expected) << json;
}

TEST(FortuneTellerRecordsTest, TheGrandPrizeStandsApartFromTheOtherChips) {
    const FrameClock clock;
    const auto inventory = [](int step, int chips) {
        return *ModelOf<FortuneTellerDetailsResponse>(
                    R"({"user_state": 1, "big_chip_reward_amount": 100000, "current_step": )" + QByteArray::number(step)
                    + R"(, "user_inventory": [{}, {"reward_type": "chips", "amount": )" + QByteArray::number(chips)
                    + R"(}, {"reward_type": "gold_key", "amount": 1}]})")
                    ->UserInventory;
    };
    const Reward key = FortuneTellerRewardModel{FortuneTellerRewardType::GoldenKey, 1};
    const auto chips = [](int64_t amount) { return FortuneTellerRewardModel{FortuneTellerRewardType::Chips, amount}; };
    EXPECT_EQ(inventory(25, 150'000),
              (FortuneTellerRewards{std::nullopt, chips(50'000), key,
                                    FortuneTellerRewardModel{FortuneTellerRewardType::GrandPrize, 100'000}}));
    EXPECT_EQ(inventory(25, 90'000), (FortuneTellerRewards{std::nullopt, chips(90'000), key}));
    EXPECT_EQ(inventory(24, 150'000), (FortuneTellerRewards{std::nullopt, chips(150'000), key}));
}

TEST(FortuneTellerRecordsTest, WhatNobodyKnowsIsAnEmptySlotOrAFailedAction) {
    const FrameClock clock;
    const auto cup = ModelOf<FortuneTellerSelectCupResponse>(
        R"({"reward": {"amount": 5}, "missed_rewards": [{"reward_type": "moon"}, null, {"reward_type": "SilverKey"}]})");
    ASSERT_TRUE(cup);
    EXPECT_FALSE(cup->Reward);
    EXPECT_EQ(cup->MissedRewards,
              (FortuneTellerRewards{std::nullopt, std::nullopt,
                                    FortuneTellerRewardModel{FortuneTellerRewardType::SilverKey, 0}}));
    EXPECT_EQ(TakeLog().size(), 2);
    EXPECT_FALSE(ModelOf<FortuneTellerDetailsResponse>(R"({"entry_fee": {"currency": "IAP", "amount": 0}})"));
    EXPECT_EQ(TakeLog().size(), 1);
    EXPECT_EQ(ModelOf<FortuneTellerDetailsResponse>(R"({"entry_fee": {"currency": "Iap", "product_id": "p"}})")
                  ->EntryFee->ProductId,
              "p");
    EXPECT_FALSE(ModelOf<FortuneTellerDetailsResponse>(R"({"error": {"error_code": 3}})"));
    EXPECT_FALSE(ModelOf<FortuneTellerSummaryResponse>(R"({"error": {"error_code": 3}})"));
}

TEST(FortuneTellerRecordsTest, TheSummaryCountsFromNowAndHasOneRule) {
    const FrameClock clock;
    Play(1s);
    const auto summary = ModelOf<FortuneTellerSummaryResponse>(
        R"({"rules": {"min_req_level": 7}, "current_events": [{"event_id": 1, "countdown": 60}],
            "upcoming_events": [{"event_id": 2, "countdown_for_starting": 10, "event_duration": 5}]})");
    ASSERT_TRUE(summary && summary->CurrentEventSummaryModels.size() == 1 && summary->UpcomingEventModels.size() == 1);
    EXPECT_EQ(summary->CurrentEventSummaryModels[0].FinishTime, clock.Now() + 60s);
    EXPECT_EQ(summary->CurrentEventSummaryModels[0].EventRule.min_req_level, 7);
    EXPECT_EQ(summary->UpcomingEventModels[0].FinishTime, clock.Now() + 15s);
    EXPECT_EQ(summary->UpcomingEventModels[0].LeagueEvent, ELeagueEvent::FORTUNE_TELLER);
}

TEST(FortuneTellerRecordsTest, DetailsCountRewardsMultiplierAndRest) {
    const FrameClock clock;
    using Type = FortuneTellerRewardType;
    FortuneTellerDetailsModel details;
    details.CurrentStep = 10;
    EXPECT_EQ(details.CurrentStepMultiplier(), 1);
    details.StepMultipliers = std::vector<FortuneTellerStep>{{9, 3}, {10, 5}};
    EXPECT_EQ(details.CurrentStepMultiplier(), 3) << "of the step that has just been won";
    details.UserInventory = {
        FortuneTellerRewardModel{Type::Chips, 1'000},      std::nullopt,
        FortuneTellerRewardModel{Type::GrandPrize, 5'000}, FortuneTellerRewardModel{Type::FakeJoker, 7},
        FortuneTellerRewardModel{Type::SpinWheel, 3},      FortuneTellerRewardModel{Type::GoldenKey, 1}};
    EXPECT_EQ(details.GetSortedAmounts(), (std::array<int64_t, 5>{6'000, 3, 0, 1, 0}));
    details.CooldownEnd = clock.Now() + std::chrono::seconds(115);
    EXPECT_EQ(details.CooldownCountdownInMinutes(), 1);
    details.CooldownEnd = clock.Now() - std::chrono::seconds(5);
    EXPECT_EQ(details.CooldownCountdownInMinutes(), 0);
    for (const auto& [state, isActive] :
         {std::pair(FortuneTellerUserState::OnRetry, true), std::pair(FortuneTellerUserState::OnCollectReady, true),
          std::pair(FortuneTellerUserState::OnCooldownPeriodNotPurchased, false)}) {
        details.UserState = state;
        EXPECT_EQ(details.HasActiveGame(), isActive) << NameOf(state).toStdString();
    }
}
