#include "screens/vip/VipCenterView.h"

namespace {

constexpr double justPastTheMark = 0.50001; // at the exact start of a grade its mark has been passed

} // namespace

void VipCenterView::Show(const VipModel& model) {
    const VipLevelModel* const own = model.GetCurrentLevel();
    if (!own)
        return;
    _grades.Set(VipGrades::Of(model));
    _own = static_cast<int>(own - model.Levels->data());
    _progress = ProgressOf(model);
    Q_EMIT changed();
}

double VipCenterView::ProgressOf(const VipModel& model) {
    const VipLevelModel* const own = model.GetCurrentLevel();
    if (!own)
        return 0;
    const VipLevelModel* const next = model.GetNextLevel();
    if (!next)
        return 1;
    const double length = next->min_point - own->min_point;
    const double share = length > 0 ? std::clamp((model.User->point - own->min_point) / length, 0.0, 1.0) : 0;
    const auto place = static_cast<double>(own - model.Levels->data());
    return (share + place + justPastTheMark) / static_cast<double>(model.Levels->size());
}

#include "moc_VipCenterView.cpp"
