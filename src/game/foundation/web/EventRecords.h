#pragma once

#include "game/foundation/web/CatalogueRecords.h"
#include "sdk/core/Saturated.h"

// The live events, the leagues, the VIP programme and what a player has unlocked.

NAMED_ENUM(SocialPackageType, unknown, trial, convert, iap)
NAMED_ENUM(SocialPackageConvertType, unknown, chip, ticket)

struct SocialPackageInfo {
    QString gift_type;
    int32_t gift_amount = 0;
    QString convert_with;
    int32_t convert_with_amount = 0;
    int64_t duration = 0; // in seconds
    int32_t exp_boost_multiplier = 0;
    int32_t purchase_count = 0;
    bool in_game_chat_restriction_enabled = false;
    int64_t in_game_chat_restriction_timer_in_seconds = 0;

    SocialPackageConvertType GiftType() const { return TypeOf(gift_type); }
    SocialPackageConvertType ConvertType() const { return TypeOf(convert_with); }

    FIELDS(gift_type, gift_amount, convert_with, convert_with_amount, duration, exp_boost_multiplier, purchase_count,
           in_game_chat_restriction_enabled, in_game_chat_restriction_timer_in_seconds)

private:
    static SocialPackageConvertType TypeOf(const QString& text) {
        return text == "chip"     ? SocialPackageConvertType::chip
               : text == "ticket" ? SocialPackageConvertType::ticket
                                  : SocialPackageConvertType::unknown;
    }
};

struct SocialPackage {
    bool is_active = false;
    int64_t countdown = 0;
    QString package_type;
    std::optional<SocialPackageInfo> data; // without it there is no package

    // A little late, so the next question finds the new state.
    int64_t Countdown() const { return Saturated::Sum<int64_t>(countdown, 2); }
    SocialPackageType PackageType() const {
        return package_type == "trial"     ? SocialPackageType::trial
               : package_type == "convert" ? SocialPackageType::convert
               : package_type == "iap"     ? SocialPackageType::iap
                                           : SocialPackageType::unknown;
    }

    FIELDS(is_active, countdown, package_type, data)
};

struct DailyBonusOfferInfo {
    int32_t multiplier = 0;
    int32_t duration_in_days = 0;
    int32_t interval_in_hours = 0;

    FIELDS(multiplier, duration_in_days, interval_in_hours)
};

struct DailyBonusExtraChipPackage {
    bool is_active = false;
    int64_t countdown = 0;
    QString package_type;
    std::optional<DailyBonusOfferInfo> data;

    int64_t Countdown() const { return Saturated::Sum<int64_t>(countdown, 2); }

    FIELDS(is_active, countdown, package_type, data)
};

struct FetchGameFeaturesResponse {
    std::optional<SocialPackage> social_package;
    std::optional<DailyBonusExtraChipPackage> daily_bonus_extra_chip_package;

    FIELDS(social_package, daily_bonus_extra_chip_package)
};

struct GameFeatureResponse { // a trial applied, or a feature paid for
    bool status = false;
    int32_t error_code = 0;
    QString message;

    FIELDS(status, error_code, message)
};

// leagues

struct LeagueUser {
    int64_t uid = 0;
    QString name;
    int64_t score = 0;
    int64_t current_bonus_chip = 0;
    int32_t rank = 0;
    QString chest;

    FIELDS(uid, name, score, current_bonus_chip, rank, chest)
};

struct LeaguePrizeByRank {
    QString range;
    int64_t prize = 0;

    FIELDS(range, prize)
};

struct LeaguePrize {
    int32_t league_prize_chips = 0;
    int32_t extra_prize_chips = 0;
    std::optional<std::vector<LeaguePrizeByRank>> prize_by_rank;

    bool IsEmpty() const { return league_prize_chips == 0 && extra_prize_chips == 0 && !prize_by_rank; }

    FIELDS(league_prize_chips, extra_prize_chips, prize_by_rank)
};

struct LeagueCurrentEvent {
    QString event_name;
    int32_t event_id = 0;
    int32_t countdown = 0;
    EventRule rules;
    bool am_i_participated = false;
    int32_t segment_id = 0;

    FIELDS(event_name, event_id, countdown, rules, am_i_participated, segment_id)
};

struct LeagueUpcomingEvent {
    QString event_name;
    int32_t event_id = 0;
    int32_t countdown_for_starting = 0;
    int32_t event_duration = 0;

    FIELDS(event_name, event_id, countdown_for_starting, event_duration)
};

struct LeagueClaimableCompletedEvent {
    QString event_name;
    int32_t event_id = 0;

    FIELDS(event_name, event_id)
};

struct FetchLeaguesDataResponse {
    EventRule rules;
    std::vector<LeagueCurrentEvent> current_events;
    std::vector<LeagueUpcomingEvent> upcoming_events;
    std::vector<LeagueClaimableCompletedEvent> claimable_completed_events;

    FIELDS(rules, current_events, upcoming_events, claimable_completed_events)
};

struct LeagueRank {
    int32_t league_number = 0;
    int32_t league_group_id = 0;
    int32_t league_group_grade_id = 0;
    QString league_name;
    int32_t rank = 0;
    int32_t capacity = 0;
    int32_t segment_id = 0;
    int32_t reward_start_rank = 0;
    int64_t score = 0;

    bool IsValid() const { return rank > 0 && capacity > 0; }

    FIELDS(league_number, league_group_id, league_group_grade_id, league_name, rank, capacity, segment_id,
           reward_start_rank, score)
};

struct FetchUserLeagueAdditionalResponse {
    LeagueRank data;

    FIELDS(data)
};

struct LeagueSeasonDetail {
    int32_t season_id = 0;
    int32_t league_number = 0;
    int32_t league_group_id = 0;
    int32_t league_grade_number = 0;
    int32_t rank = 0;
    bool has_reward_granted = false;
    bool is_season_active = false;

    FIELDS(season_id, league_number, league_group_id, league_grade_number, rank, has_reward_granted, is_season_active)
};

struct LeagueHistoryData {
    std::vector<LeagueSeasonDetail> spin_wheel;
    std::vector<LeagueSeasonDetail> risky_51;
    std::vector<LeagueSeasonDetail> risky_101;
    std::vector<LeagueSeasonDetail> champ_101;
    std::vector<LeagueSeasonDetail> express;

    FIELDS(spin_wheel, risky_51, risky_101, champ_101, express)
};

struct FetchUserLeagueHistoryResponse {
    LeagueHistoryData league_seasons;

    FIELDS(league_seasons)
};

struct LeagueClaimableBonusResponse {
    int32_t event_id = 0;
    int32_t segment_id = 0;
    float league_rewards_points_percent = 0;
    int32_t league_number = 0;
    int32_t league_group_id = 0;
    int32_t league_group_grade_id = 0;
    QString league_name;
    int32_t rank = 0;
    int64_t score = 0;
    int64_t bonus_chips = 0;
    LeaguePrize prize;
    QString chest;
    int32_t capacity = 0;

    FIELDS(event_id, segment_id, league_rewards_points_percent, league_number, league_group_id, league_group_grade_id,
           league_name, rank, score, bonus_chips, prize, chest, capacity)
};

struct LeagueClaimBonusResponse {
    bool success = false;
    int64_t bonus_chips = 0;

    FIELDS(success, bonus_chips)
};

struct LeagueGroupGrade {
    int32_t id = 0;

    FIELDS(id)
};

struct LeagueGroup {
    int32_t league_group_id = 0;
    QString league_group_name;
    int32_t capacity = 0;
    LeaguePrize prize;
    std::vector<LeagueGroupGrade> grades;

    FIELDS(league_group_id, league_group_name, capacity, prize, grades)
};

struct LeagueRules {
    int32_t league_number = 0;
    std::vector<LeagueGroup> groups;

    FIELDS(league_number, groups)
};

struct LeagueNextRank {
    int32_t league_number = 0;
    int32_t league_group_id = 0;
    int32_t league_group_grade_id = 0;
    int64_t min_score_for_next_grade = 0;

    FIELDS(league_number, league_group_id, league_group_grade_id, min_score_for_next_grade)
};

struct LeagueMyUser {
    LeagueUser current_rank;
    LeagueNextRank next_rank;

    FIELDS(current_rank, next_rank)
};

struct CurrentLeagueDetail {
    int32_t league_group_id = 0;
    int32_t league_number = 0;
    int32_t league_group_grade_id = 0;
    LeagueMyUser me;
    std::vector<LeagueUser> list;
    int32_t segment_id = 0;

    FIELDS(league_group_id, league_number, league_group_grade_id, me, list, segment_id)
};

struct LeagueDetailResponse {
    int32_t season_number = 0;
    float league_rewards_points_percent = 0;
    std::optional<std::vector<LeagueRules>> all_league_rules;
    CurrentLeagueDetail current_league_details;
    std::optional<std::vector<LeagueUser>> current_league_champions; // none in a first season

    FIELDS(season_number, league_rewards_points_percent, all_league_rules, current_league_details,
           current_league_champions)
};

struct LeagueChampionsUserListResponse {
    std::vector<LeagueUser> list;

    FIELDS(list)
};

// the spin wheel

NAMED_ENUM(SpinWheelStepPriceType, Free, Ticket, IAP)
NAMED_ENUM(SpinWheelTheme, Earth, Water, Air, Fire, FortuneTeller)

struct SpinWheelStep {
    QString type;
    float amount = 0; // with its multiplier
    QString theme;
    QString productId;
    int32_t multiplier = 0;

    float Amount() const { return multiplier < 2 ? amount : amount / static_cast<float>(multiplier); }
    SpinWheelStepPriceType PriceType() const;
    SpinWheelTheme Theme() const;
    bool HasMultiplier() const { return PriceType() == SpinWheelStepPriceType::Free && multiplier > 1; }

    FIELDS(type, amount, theme, productId, multiplier)
};

struct ResetInfo {
    QString type;
    int32_t amount = 0;

    FIELDS(type, amount)
};

struct SpinWheelData {
    int32_t id = 0;
    QString name;
    int32_t step = 0; // counted from 1
    bool is_depleted = false;
    bool last_purchase_not_consumed = false;
    int32_t segment = 0;
    int32_t funnel = 0;
    int64_t total_reward = 0;
    int32_t until_start_in_seconds = 0;
    int32_t until_end_in_seconds = 0;
    bool is_open = false;
    ResetInfo reset_info;
    std::vector<SpinWheelStep> steps;
    std::vector<SpinWheelStep> next_funnel_steps;
    std::vector<int64_t> rewards;
    std::vector<int64_t> next_funnel_rewards;

    FIELDS(id, name, step, is_depleted, last_purchase_not_consumed, segment, funnel, total_reward,
           until_start_in_seconds, until_end_in_seconds, is_open, reset_info, steps, next_funnel_steps, rewards,
           next_funnel_rewards)
};

struct SpinWheelResponse {
    std::optional<SpinWheelData> data; // none in a refusal
    int32_t earned_reward = 0;         // of a spin

    FIELDS(data, earned_reward)
};

struct SpinWheelResetResponse {
    bool status = false;

    FIELDS(status)
};

// the VIP programme

NAMED_ENUM(VipGradeType, Bronze, Gold, Platinum, Emerald, Diamond, Ruby, BlueDiamond)

struct VipUserModel {
    int64_t point = 0;
    QString level; // the name of the grade

    FIELDS(point, level)
};

struct VipLevelModel {
    QString level_name;
    int32_t min_point = 0;
    int32_t max_point = 0;
    int32_t purchase_chip_gift_percentage = 0;
    int32_t purchase_ticket_gift_percentage = 0;
    int32_t daily_bonus_gift_percentage = 0;
    int32_t friend_chip_collect_gift_percentage = 0;
    int32_t level_bonus_gift_percentage = 0;
    bool vip_customer_support = false;

    FIELDS(level_name, min_point, max_point, purchase_chip_gift_percentage, purchase_ticket_gift_percentage,
           daily_bonus_gift_percentage, friend_chip_collect_gift_percentage, level_bonus_gift_percentage,
           vip_customer_support)
};

struct FetchVipDataResponse {
    std::optional<VipUserModel> user;
    std::optional<std::vector<VipLevelModel>> data;

    FIELDS(user, data)
};
