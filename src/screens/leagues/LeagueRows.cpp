#include "screens/leagues/LeagueRows.h"

#include "engine/kit/Portraits.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"

namespace {

QString LineOf(const LeaguePrizeByRankModel& prize) {
    const int32_t first = prize.ParsedMinRangeNumber;
    const int32_t last = prize.ParsedMaxRangeNumber;
    const QString percent = QString::number(prize.Prize);
    if (first == last)
        return Localization::Localized("league_rankings_seperator_interval_1", {QString::number(first), percent});
    return Localization::Localized(last == first + 1 ? "league_rankings_seperator_interval_2"
                                                     : "league_rankings_seperator_interval_3",
                                   {QString::number(first), QString::number(last), percent});
}

} // namespace

QString LeagueRows::ChestOf(ELeagueChest chest) { return chest == ELeagueChest::None ? "" : NameOf(chest).toLower(); }

QString LeagueRows::Percent(int64_t number) {
    return Localization::Localized("league_rewards_percent_text", {QString::number(number)});
}

std::vector<LeagueRankingRow> LeagueRows::Players(const std::vector<LeagueUser>& players, const QString& ownId) {
    std::vector<LeagueRankingRow> rows;
    rows.reserve(players.size());
    for (const LeagueUser& player : players) {
        const QString id = QString::number(player.uid);
        rows.push_back({player.rank, id, Faces::NameOf(id, player.name), Formats::DecimalFormat(player.score),
                        ChestOf(LeagueHelpers::GetELeagueChest(player.chest)),
                        Formats::DecimalFormat(player.current_bonus_chip), id == ownId});
    }
    return rows;
}

// Each line goes below the last rank of its prize. The lowest comes first, so that the other places do not shift.
std::vector<LeagueRankingRow> LeagueRows::Ranking(const LeagueDetailsModel& league, const QString& ownId) {
    std::vector<LeagueRankingRow> rows = Players(league.Current.list, ownId);
    const LeagueGroupModel* const group =
        league.GetLeagueGroupModel(league.Current.league_number, league.Current.league_group_id);
    if (!group || group->Prizes.empty())
        return rows;
    for (LeagueRankingRow& row : rows)
        row.HasExtraReward = row.Rank <= group->Prizes.back().ParsedMaxRangeNumber;
    for (auto prize = group->Prizes.rbegin(); prize != group->Prizes.rend(); ++prize) {
        if (prize->IsReadable() && prize->ParsedMaxRangeNumber <= std::ssize(rows))
            rows.insert(rows.begin() + prize->ParsedMaxRangeNumber, LeagueRankingRow{.Line = LineOf(*prize)});
    }
    return rows;
}

std::vector<LeagueGroupRow> LeagueRows::Groups(const LeagueDetailsModel& league, int openCell) {
    std::vector<LeagueGroupRow> rows;
    int32_t cell = 0;
    for (const std::vector<LeagueGroupModel>& leagues : league.GetAllLeaguesCellModels()) {
        for (const LeagueGroupModel& group : leagues) {
            const bool isInner = &group != &leagues.front();
            const QString name = LeagueHelpers::GetLeagueNameByNumber(group.ParentLeagueId);
            LeagueGroupRow& row = rows.emplace_back(cell, group.Id);
            row.Name = isInner ? name : LeagueHelpers::GetLeagueGroupNameByGroupId(group.Id);
            row.Grades = isInner || leagues.size() == 1 ? group.GradesRange() : name + " · " + group.GradesRange();
            for (const LeaguePrizeByRankModel& prize : group.Prizes) {
                row.Ranges += Localization::Localized("league_rewards_ranking_text", {prize.Range});
                row.Prizes += Percent(prize.Prize);
            }
            row.Prizes += {Percent(group.LeagueRewards), Percent(group.ExtraChipRewards)};
            row.IsInner = isInner;
            row.HasOthers = !isInner && leagues.size() > 1;
            row.IsOpen = cell == openCell;
            if (!row.IsOpen)
                break;
        }
        ++cell;
    }
    return rows;
}

int LeagueRows::PlaceOfOwn(const std::vector<LeagueRankingRow>& rows) {
    const auto own = std::ranges::find(rows, true, &LeagueRankingRow::IsOwn);
    return own == rows.end() ? -1 : static_cast<int>(own - rows.begin());
}

LeagueDetailsModel LeagueRows::Sample() {
    const auto group = [](int32_t id, int64_t best) {
        LeaguePrize prize{static_cast<int32_t>(best / 8), static_cast<int32_t>(best / 5),
                          std::vector<LeaguePrizeByRank>{{"1", best}, {"2-3", best * 2 / 3}, {"4-10", best / 3}}};
        return LeagueGroup{id, "", 50, prize, {{1}, {2}, {3}, {4}, {5}}};
    };
    LeagueDetailResponse answer{.season_number = 12, .league_rewards_points_percent = 10};
    answer.all_league_rules.emplace().push_back({0, {group(0, 60)}});
    answer.all_league_rules->front().groups.front().grades.resize(1);
    for (int32_t league = 1; league <= 3; ++league)
        answer.all_league_rules->push_back({league,
                                            {group(1, 52 - 2 * league), group(2, 42 - 2 * league),
                                             group(3, 32 - 2 * league), group(4, 22 - 2 * league)}});
    constexpr std::array names{"Ayşe Gül", "Hasan Çağ",   "Kemal", "Mert Özgüler",
                               "Elif",     "Gülşen İnci", "Umut",  "Defne"};
    constexpr std::array chests{"legendary", "epic", "epic", "elite"};
    CurrentLeagueDetail& own = answer.current_league_details;
    own = {.league_group_id = 2, .league_number = 1, .league_group_grade_id = 3};
    for (int32_t rank = 1; rank <= 50; ++rank) {
        const auto place = static_cast<size_t>(rank - 1);
        const int64_t score = 184'200 / (rank + 6) * 7;
        own.list.push_back({-rank - 10, names.at(place % names.size()), score, score * 3 / 8, rank,
                            rank <= 10 ? chests.at(std::min(place, chests.size() - 1)) : "common"});
    }
    own.me = {own.list.at(3), {1, 1, 1, 150'000}};
    answer.current_league_champions.emplace(own.list.begin(), own.list.begin() + 12);
    return {1, ELeagueEvent::CHAMPIONSHIPS_101, answer};
}
