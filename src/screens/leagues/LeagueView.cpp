#include "screens/leagues/LeagueView.h"

#include "engine/kit/Portraits.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "screens/leagues/LeagueLook.h"

void LeagueView::Show(const LeagueDetailsModel& league, const QString& ownId) {
    const LeagueLook* const look = LeagueLook::Of(league.LeagueEvent);
    if (!look)
        return;
    _league = league;
    const LeaguePlace place = league.Place();
    const LeagueRankingsMenuModel menu = league.GetRankingsMenuModel();
    const auto nameOf = [&league](const LeaguePlace& each) {
        return LeagueHelpers::GetLeagueGroupFullName(each.GroupId, league.ShownGrade(each));
    };
    _title = Localization::Localized(look->Title);
    _family = look->Family;
    _emblem = look->Emblem(place.GroupId);
    _group = nameOf(place);
    _season = Localization::Localized("league_left_panel_season", {QString::number(league.SeasonNumber)});
    _rule = Localization::Localized(look->Rule, {QString::number(league.LeagueRewardsPointsPercent)});
    _reward = Formats::DecimalFormat(menu.RewardAmount);
    _rank = menu.Rankings.MyRank;
    _rewardsEnd = menu.Rankings.RewardsStartRank;
    _lastRank = menu.Rankings.LatestRank;
    _nextEmblem = look->Emblem(menu.Next.GroupId);
    _nextGroup = menu.HasNextLeague() ? nameOf(menu.Next) : "";
    _players.Set(LeagueRows::Ranking(league, ownId));
    _ownPlace = LeagueRows::PlaceOfOwn(_players.Rows());
    _groups.Set(LeagueRows::Groups(league, _openGroup));
    if (!league.Champions.empty()) {
        const LeagueUser& champion = league.Champions.front();
        _championId = QString::number(champion.uid);
        _champion = Faces::NameOf(_championId, champion.name);
    }
    Q_EMIT changed();
}

void LeagueView::SetTimeLeft(int64_t seconds) {
    _time = Localization::Localized("league_event_remaining_time_prefix_text",
                                    {Formats::FormatTime(seconds, false, "", "{0}:{1}:{2}")});
    _isOver = seconds <= 0;
    Q_EMIT timeChanged();
}

int LeagueView::toggleGroup(int cell) {
    _openGroup = cell == _openGroup ? -1 : cell;
    if (!_league)
        return 0;
    _groups.Set(LeagueRows::Groups(*_league, _openGroup));
    const auto opened = std::ranges::equal_range(_groups.Rows(), _openGroup, {}, &LeagueGroupRow::Cell);
    return std::max(static_cast<int>(std::ssize(opened)) - 1, 0);
}

#include "moc_LeagueView.cpp"
