#pragma once

#include "game/foundation/web/LeagueEvents.h"

// The fortune teller: what the service answers, and what the screens make of it.

NAMED_ENUM(FortuneTellerUserState, OnStep5OrMultipliers = 1, OnRegularStep, OnLobbyNotParticipated,
           OnCooldownPeriodNotPurchased, OnCooldownPeriodPurchaseCompleted, OnRetry, OnGameCompleted, OnCollectReady,
           OnSpinWheelCollectActive)
NAMED_ENUM(UserServerState, OnPlaying = 1, OnRetry, OnCooldown, OnJoin, OnSkippedCooldownJoin, OnSpinWheelCollectActive,
           OnLeaveToCollect)
NAMED_ENUM(FortuneTellerPaymentCurrency, Free, Chip, Ticket, Iap)
NAMED_ENUM(FortuneTellerRewardType, Chips, SpinWheel, SocialPackage, GoldenKey, SilverKey, FakeJoker, GrandPrize)

struct EntryFeeModel {
    FortuneTellerPaymentCurrency Currency = FortuneTellerPaymentCurrency::Free;
    int64_t Amount = 0;
    QString ProductId; // of a fee that is paid in the store
};

struct FortuneTellerRewardModel {
    FortuneTellerRewardType RewardType = FortuneTellerRewardType::Chips;
    int64_t Amount = 0;

    QString ToString() const { return ToStringWith(Amount); }
    QString ToStringWith(int64_t amount) const; // the text for another amount

    bool operator==(const FortuneTellerRewardModel&) const = default;
};
using FortuneTellerRewards = std::vector<std::optional<FortuneTellerRewardModel>>; // with empty slots

struct FortuneTellerStep {
    int32_t step = 0;
    int32_t multiplier = 0;

    FIELDS(step, multiplier)
};

struct FortuneTellerDetailsModel {
    FortuneTellerUserState UserState = FortuneTellerUserState::OnLobbyNotParticipated;
    std::optional<EntryFeeModel> EntryFee;
    std::optional<EntryFeeModel> RetryFee;
    std::optional<EntryFeeModel> CooldownFee;
    std::optional<FortuneTellerRewards> UserInventory;
    int32_t CurrentStep = 0;
    std::optional<std::vector<FortuneTellerStep>> StepMultipliers;
    int64_t BigChipRewardAmount = 0;
    std::chrono::milliseconds CooldownEnd{0}; // on the frame clock
    int32_t SelectedIndex = -1;               // the cup that is out of play; -1 for none
    QString FunnelId;

    int32_t CurrentStepMultiplier() const; // of the step before this one, which has just been won
    int64_t CooldownCountdownInMinutes() const;
    bool HasActiveGame() const;                      // or its rewards wait
    std::array<int64_t, 5> GetSortedAmounts() const; // by the number of the reward, the grand prize among the chips
};

struct FortuneTellerSelectCupResultModel {
    std::optional<FortuneTellerDetailsModel> Details;
    std::optional<FortuneTellerRewardModel> Reward;
    FortuneTellerRewards MissedRewards; // what the other cups held
};

struct FortuneTellerSummaryModel {
    std::vector<LeagueCurrentEventSummaryModel> CurrentEventSummaryModels;
    std::vector<LeagueUpcomingEventModel> UpcomingEventModels;
    std::vector<LeagueClaimableCompletedEventModel> ClaimableCompletedEventModels;
};

struct PelloraWebError {
    int32_t error_code = 0;
    QString trace_id;
    QString message;

    bool HasError() const { return error_code != 0; }

    FIELDS(error_code, trace_id, message)
};

struct FeeData {
    std::optional<QString> currency;
    int64_t amount = 0;
    std::optional<QString> product_id;

    bool IsDefault() const { return !currency && amount == 0 && !product_id; }

    FIELDS(currency, amount, product_id)
};

struct FortuneTellerRewardData {
    std::optional<QString> reward_type;
    int64_t amount = 0;

    bool IsDefault() const { return !reward_type && amount == 0; }
    std::optional<FortuneTellerRewardModel> ToModel() const; // nothing for an empty slot, and for an unknown reward

    FIELDS(reward_type, amount)
};
using FortuneTellerRewardSlots = std::vector<std::optional<FortuneTellerRewardData>>;

// `ToModel` answers nothing for an action that has failed. So does a fee in a currency that we do not know: nobody must
// take it for a free game.
struct FortuneTellerDetailsResponse {
    PelloraWebError error;
    UserServerState user_state{};
    std::optional<FeeData> entry_fee;
    std::optional<FortuneTellerRewardSlots> user_inventory;
    int32_t current_step = 0;
    std::optional<FeeData> retry_fee;
    std::optional<std::vector<FortuneTellerStep>> step_multipliers;
    int64_t big_chip_reward_amount = 0;
    std::optional<FeeData> cooldown_fee;
    int64_t cooldown_countdown = 0; // in seconds
    int32_t selected_index = -1;
    int64_t user_game_id = 0;

    FortuneTellerUserState GetUserState() const;
    std::optional<FortuneTellerDetailsModel> ToModel() const;

    FIELDS(error, user_state, entry_fee, user_inventory, current_step, retry_fee, step_multipliers,
           big_chip_reward_amount, cooldown_fee, cooldown_countdown, selected_index, user_game_id)
};

struct FortuneTellerSelectCupResponse {
    PelloraWebError error;
    std::optional<FortuneTellerDetailsResponse> details;
    FortuneTellerRewardData reward;
    FortuneTellerRewardSlots missed_rewards;

    std::optional<FortuneTellerSelectCupResultModel> ToModel() const;

    FIELDS(error, details, reward, missed_rewards)
};

struct FortuneTellerSummaryResponse : FetchLeaguesDataResponse {
    PelloraWebError error;

    std::optional<FortuneTellerSummaryModel> ToModel() const;

    FIELDS_AFTER(FetchLeaguesDataResponse, error)
};
