#include "screens/vip/VipLevelUpController.h"

#include "game/foundation/BuildInfo.h"
#include "game/player/analytics/Analytics.h"
#include "sdk/core/tasks/TaskUtil.h"

namespace {

constexpr auto flightDuration = 1000ms;

} // namespace

void VipLevelUpView::Show(const VipGradeRow& grade, QPointF goal) {
    _number = grade.Number;
    _title = grade.Title;
    _advantages = grade.Advantages;
    _hasSupport = grade.HasSupport;
    _goal = goal;
    Q_EMIT changed();
}

Task<void> VipLevelUpView::FlyBadge() {
    return Animate(0, 1, flightDuration, QEasingCurve::OutCubic, [this](double value) {
        _flight = value;
        Q_EMIT flightChanged();
    });
}

PanelRow VipLevelUpController::Row() {
    return {PanelName::VipLevelUpView,
            QUrl("qrc:/qt/qml/Okey/Vip/VipLevelUpPanel.qml"),
            {Layer::UI, 10},
            [](PanelView& panel) {
                qobject_cast<VipLevelUpView*>(&panel)->Show(VipGrades::Of(VipGrades::Sample()).at(4), {566, 42});
            }};
}

void VipLevelUpController::OnViewLoaded() {
    _client.vip.OnLevelUpAnimationStarted.Raise();
    ShowGrade();
}

void VipLevelUpController::ShowGrade() {
    const auto grades = VipGrades::Of(_visit.Model);
    const auto own = std::ranges::find_if(grades, &VipGradeRow::IsOwn);
    if (own == grades.end())
        return Close();
    view->Show(*own, _visit.Badge);
    Analytics::Track({.Counter = "vip",
                      .Attribute = BuildInfo::Version(),
                      .Kingdom = "level_up",
                      .Phylum = _visit.Model.User->level,
                      .Class = VipGradeExtension::GetStringValue(_visit.Before.GradeType),
                      .Genus = Analytics::GetUserInfo()});
}

bool VipLevelUpController::OnBack() {
    if (!std::exchange(_isLeaving, true))
        Leave();
    return true;
}

Task<void> VipLevelUpController::Leave() {
    std::vector<Task<void>> waits;
    _client.vip.OnLevelUpAnimationAboutToStart.Raise(&waits);
    for (const Task<void>& wait : waits)
        co_await WhenAny(*this, std::vector{wait});
    if (view)
        co_await view->FlyBadge();
    Close();
}

#include "moc_VipLevelUpController.cpp"
