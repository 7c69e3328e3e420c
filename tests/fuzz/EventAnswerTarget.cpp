#include "fuzz/FuzzTarget.h"
#include "game/events/LeagueModels.h"
#include "game/events/SpinWheelModels.h"
#include "game/foundation/web/BonusRecords.h"
#include "sdk/core/json/Json.h"
#include "sdk/core/json/JsonRecord.h"

namespace {

template <Record T> T ReadAnswer(const QByteArray& json) {
    const JsonValue value = Json::Deserialize(json);
    const auto* answer = value.As<JsonObject>();
    return answer ? JsonRecord::Read<T>(*answer) : T();
}

} // namespace

FUZZ_TARGET(
    LeagueAnswer,
    R"({"rules":{"min_req_level":4},"current_events":[{"event_id":3,"event_name":"RUDOV101","countdown":2147483647}],"upcoming_events":[{"event_id":4,"countdown_for_starting":5,"event_duration":-1}],"claimable_completed_events":[{"event_id":9}]})",
    R"({"season_number":3,"all_league_rules":[{}],"current_league_details":{"league_group_id":4,"league_group_grade_id":2,"list":[{"uid":7,"name":"x","score":9223372036854775807,"chest":"EPIC"}]},"current_league_champions":null})") {
    const auto summary = ReadAnswer<FetchLeaguesDataResponse>(input);
    for (const LeagueCurrentEvent& event : summary.current_events)
        LeagueHelpers::GetELeagueEvent(event.event_name);
    const CurrentLeagueDetail league = ReadAnswer<LeagueDetailResponse>(input).current_league_details;
    LeagueHelpers::GetLeagueGroupFullName(league.league_group_id, league.league_group_grade_id);
    LeagueHelpers::Emblem("league", league.league_group_id);
    for (const LeagueUser& user : league.list)
        LeagueHelpers::GetELeagueChest(user.chest);
}

FUZZ_TARGET(
    WheelAnswer,
    R"({"data":{"id":7,"step":1,"steps":[{"type":"FREE","amount":0,"theme":"AIR","multiplier":3},{"type":"IAP","productId":"x"}],"rewards":[300,9223372036854775807,-9223372036854775808]},"earned_reward":600})") {
    const auto answer = ReadAnswer<SpinWheelResponse>(input);
    if (!answer.data)
        return;
    for (const SpinWheelStep& step : answer.data->steps) {
        step.Amount();
        step.Theme();
        step.HasMultiplier();
    }
    const SpinWheelModel model{.Rewards = answer.data->rewards};
    if (model.SliceOf(answer.earned_reward) > model.Rewards.size())
        qFatal("The wheel has no such slice");
}

FUZZ_TARGET(
    DailyBonusAnswer,
    R"({"status":"ReadyToClaim","total_daily_bonus":2147483647,"additional_bonus_to_main_bonus_by_vip":5,"total_daily_bonus_by_unity":1,"unity_vip_additional_amount":2147483647,"count_down":60})") {
    const auto bonus = ReadAnswer<DailyBonusResponse>(input);
    bonus.TotalDailyBonus();
    bonus.TotalDailyBonusByAd();
}
