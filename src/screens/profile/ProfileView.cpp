#include "screens/profile/ProfileView.h"

#include "game/foundation/localization/Localization.h"

void ProfileView::SetSection(const QString& section) {
    if (section == _section)
        return;
    _section = section;
    Q_EMIT sectionChanged(section);
}

void ProfileView::Show(const ProfileState& state, const QStringList& sections) {
    _state = state;
    _sections = sections;
    Q_EMIT changed();
    if (!sections.contains(_section)) // gone, for example, with a lost friendship
        SetSection(sections.front());
}

void ProfileView::ShowLevel(const ProfileLevel& level) {
    _level = level;
    Q_EMIT levelChanged();
}

void ProfileView::ShowStatistics(const UserProfile& user, StatisticsSection from) {
    _modes.Set(ProfileRows::Statistics(user, from));
    _trophies.Set(ProfileRows::Trophies(user));
    _cameFromTournament = from == StatisticsSection::Tournament;
    Q_EMIT changed();
}

void ProfileView::ShowAchievements(std::vector<AchievementRow> achievements) {
    _achievementTitles = ProfileRows::AchievementTitles(achievements);
    _achievements.Set(std::move(achievements));
    Q_EMIT changed();
}

void ProfileView::ShowSeasons(int league, std::optional<std::vector<SeasonRow>> seasons) {
    _league = league;
    _areSeasonsThere = seasons.has_value();
    _seasons.Set(std::move(seasons).value_or(std::vector<SeasonRow>()));
    Q_EMIT seasonsChanged();
}

void ProfileView::ShowReport(const std::vector<ReportCategory>& categories, const QString& email) {
    _reportCategories.clear();
    _reportWithoutEmail = -1;
    for (const ReportCategory& category : categories) {
        if (category.IsDsa && !category.IsEmailMandatory)
            _reportWithoutEmail = static_cast<int>(_reportCategories.size());
        _reportCategories += Localization::Localized(category.Text);
    }
    _reportsIllegal = std::ranges::any_of(categories, &ReportCategory::IsDsa);
    _email = email;
    Q_EMIT reportChanged();
}

#include "moc_ProfileView.cpp"
