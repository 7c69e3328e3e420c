/*
 * Turns the service's league records into models for menus and popups, and numbers into texts.
 * LeagueDetailsModel sorts the rules into groups once, when it is built; its lookups, grade
 * numbers and menu cells all read that list. Unknown names, groups and grades give fallback
 * values, such as NONE, "unknown" or -1, and no error.
 */
#include "game/events/LeagueModels.h"

#include "game/foundation/localization/Localization.h"

#include <map>

namespace {

constexpr int32_t championsLeague = 0;

} // namespace

// The match is exact, upper and lower case included. A new kind needs an entry here: with NONE,
// LeaguesManager leaves its events out of the lists.
ELeagueEvent LeagueHelpers::GetELeagueEvent(const QString& name) {
    static const std::map<QString, ELeagueEvent> events{
        {"spin_wheel", ELeagueEvent::SPIN_WHEEL},       {"risky_51", ELeagueEvent::VORID51},
        {"champ_101", ELeagueEvent::CHAMPIONSHIPS_101}, {"risky_101", ELeagueEvent::RUDOV101},
        {"express", ELeagueEvent::EXPRESS101},          {"FORTUNE_TELLER", ELeagueEvent::FORTUNE_TELLER}};
    const auto event = events.find(name);
    return event == events.end() ? ELeagueEvent::NONE : event->second;
}

// The position in the list becomes the enum's value, so both must keep the same order: "Epic" is
// found at 2 and gives ELeagueChest::Epic.
ELeagueChest LeagueHelpers::GetELeagueChest(const QString& name) {
    constexpr std::array chests{"", "legendary", "epic", "elite", "victory", "common"};
    const auto chest = std::ranges::find(chests, name.toLower());
    return chest == chests.end() ? ELeagueChest::None : static_cast<ELeagueChest>(chest - chests.begin());
}

// Leagues 0 to 3 have texts of their own. Any other number goes into the general one, so that 5
// fills in "5".
QString LeagueHelpers::GetLeagueNameByNumber(int32_t number) {
    constexpr std::array names{"league_name_champions", "league_name_first_league", "league_name_second_league",
                               "league_name_third_league"};
    if (number >= 0 && number < std::ssize(names))
        return Localization::Localized(names.at(static_cast<size_t>(number)));
    return Localization::Localized("league_name_xth_league", {QString::number(number)});
}

QString LeagueHelpers::GetLeagueGroupNameByGroupId(int32_t groupId) {
    constexpr std::array names{"league_champions_text", "league_legends_text", "league_masters_text",
                               "league_experts_text", "league_amateurs_x_text"};
    if (groupId >= 0 && groupId < std::ssize(names))
        return Localization::Localized(names.at(static_cast<size_t>(groupId)));
    return "unknown";
}

// Ids out of range are drawn to the nearest end: -1 gives "champion", 7 gives "bronze".
QString LeagueHelpers::Emblem(const char* family, int32_t groupId) {
    constexpr std::array grades{"champion", "diamond", "gold", "silver", "bronze"};
    const size_t grade = std::min(static_cast<size_t>(std::max(groupId, 0)), grades.size() - 1);
    return QString("events/league-%1-%2").arg(family, grades.at(grade));
}

QString LeagueHelpers::GetLeagueGroupFullName(int32_t groupId, int32_t grade) {
    if (grade < 0)
        return {};
    const QString group = GetLeagueGroupNameByGroupId(groupId);
    return groupId == 0 ? group : QString("%1 - %2").arg(group).arg(grade);
}

std::vector<LeaguePrizeByRankModel> LeaguePrizeByRankModel::Of(const LeaguePrize& prize) {
    std::vector<LeaguePrizeByRankModel> models;
    for (const auto& [range, percent] : prize.prize_by_rank.value_or(std::vector<LeaguePrizeByRank>())) {
        const QStringList ranks = range.split('-');
        // "4-10" gives 4 and 10. "7" has one part, which is first and last at once, so it gives 7
        // and 7. With three parts, as in "1-2-3", both are 0: the range then holds no rank from 1
        // on, and IsReadable tells so.
        const bool isKnown = ranks.size() <= 2;
        models.push_back({range, percent, isKnown ? ranks.front().toInt() : 0, isKnown ? ranks.back().toInt() : 0});
    }
    return models;
}

// Counts the grades and does not look at their ids: three give "1-3", one or none gives "1".
QString LeagueGroupModel::GradesRange() const {
    return GradeIds.size() <= 1 ? "1" : QString("1-%1").arg(GradeIds.size());
}

// The prizes need not be in order, since the greatest upper rank counts: "4-10" before "1-3" still
// gives 10. Without prizes it is 1.
int32_t LeagueGroupModel::RewardsStartRank() const {
    int32_t last = 1;
    for (const LeaguePrizeByRankModel& prize : Prizes)
        last = std::max(last, prize.ParsedMaxRangeNumber);
    return last;
}

// A league and a group count once, as the first that the service names.
LeagueDetailsModel::LeagueDetailsModel(int32_t eventId, ELeagueEvent leagueEvent, LeagueDetailResponse answer)
    : EventId(eventId),
      LeagueEvent(leagueEvent),
      SeasonNumber(answer.season_number),
      LeagueRewardsPointsPercent(answer.league_rewards_points_percent),
      Current(std::move(answer.current_league_details)),
      Champions(answer.current_league_champions.value_or(std::vector<LeagueUser>())) {
    const auto leagues = answer.all_league_rules.value_or(std::vector<LeagueRules>());
    for (auto league = leagues.begin(); league != leagues.end(); ++league) {
        // The search ends at this league, so it returns the league itself unless an earlier one
        // has the same number.
        if (std::ranges::find(leagues.begin(), league, league->league_number, &LeagueRules::league_number) != league)
            continue;
        for (const LeagueGroup& group : league->groups) {
            // Asks the list that is being filled, so a group that comes again in its league is
            // found and left out.
            if (GetLeagueGroupModel(league->league_number, group.league_group_id))
                continue;
            LeagueGroupModel model{league->league_number, group.league_group_id, group.capacity};
            for (const LeagueGroupGrade& grade : group.grades)
                model.GradeIds.push_back(grade.id);
            model.Prizes = LeaguePrizeByRankModel::Of(group.prize);
            model.LeagueRewards = group.prize.league_prize_chips;
            model.ExtraChipRewards = group.prize.extra_prize_chips;
            // Inserting behind the last group of the same league keeps the list sorted by league,
            // while the groups of one league stay in the service's order. GetAllLeaguesCellModels
            // relies on this.
            _groups.insert(
                std::ranges::upper_bound(_groups, model.ParentLeagueId, {}, &LeagueGroupModel::ParentLeagueId),
                std::move(model));
        }
    }
}

LeaguePlace LeagueDetailsModel::Place() const {
    return {Current.league_number, Current.league_group_id, Current.league_group_grade_id};
}

// One value other than 0 is enough: a player with a score but no rank yet counts as being there.
bool LeagueDetailsModel::HasMe() const {
    const LeagueUser& me = Current.me.current_rank;
    return me.uid != 0 || me.rank != 0 || me.score != 0;
}

// The pointer leads into this model and must not be kept longer than it.
const LeagueGroupModel* LeagueDetailsModel::GetLeagueGroupModel(int32_t leagueNumber, int32_t groupId) const {
    const auto group = std::ranges::find_if(_groups, [&](const LeagueGroupModel& each) {
        return each.ParentLeagueId == leagueNumber && each.Id == groupId;
    });
    return group == _groups.end() ? nullptr : &*group;
}

// With the grade ids 7, 9 and 12, the id 9 is at position 1 and gets number 2.
int32_t LeagueDetailsModel::GetGradeNumber(const LeaguePlace& place) const {
    const LeagueGroupModel* const group = GetLeagueGroupModel(place.LeagueNumber, place.GroupId);
    if (!group)
        return -1;
    const auto grade = std::ranges::find(group->GradeIds, place.GradeId);
    return grade == group->GradeIds.end() ? -1 : static_cast<int32_t>(grade - group->GradeIds.begin()) + 1;
}

int32_t LeagueDetailsModel::ShownGrade(const LeaguePlace& place) const {
    const int32_t number = GetGradeNumber(place);
    return number < 0 ? place.GradeId : number;
}

LeagueRankingsMenuModel LeagueDetailsModel::GetRankingsMenuModel() const {
    const auto& [me, next] = Current.me;
    const LeagueGroupModel* const group = GetLeagueGroupModel(Current.league_number, Current.league_group_id);
    return {me.current_bonus_chip,
            {next.league_number, next.league_group_id, next.league_group_grade_id},
            {me.rank, static_cast<int32_t>(Current.list.size()), group ? group->RewardsStartRank() : 1}};
}

// Cells are made for ids 0, 1, 2 and so on until an id has no group, so the ids must follow each
// other without a gap.
std::vector<std::vector<LeagueGroupModel>> LeagueDetailsModel::GetAllLeaguesCellModels() const {
    std::vector<std::vector<LeagueGroupModel>> cells;
    for (int32_t id = 0;; ++id) {
        std::vector<LeagueGroupModel> cell;
        for (const LeagueGroupModel& group : _groups) {
            // League 0 comes first in the list. Once it has opened a cell, groups with that id
            // from other leagues stay out.
            const bool isClosed = !cell.empty() && cell.front().ParentLeagueId == championsLeague;
            if (group.Id == id && !isClosed)
                cell.push_back(group);
        }
        if (cell.empty())
            return cells;
        cells.push_back(std::move(cell));
    }
}

// The first range that holds the rank wins. The result is an index into Prizes, so check for -1
// before using it.
int32_t LeagueRewardPopupModel::PriceRewardsRangeIndex() const {
    const auto prize = std::ranges::find_if(Prizes, [this](const auto& each) { return each.Holds(Rank); });
    return prize == Prizes.end() ? -1 : static_cast<int32_t>(prize - Prizes.begin());
}
