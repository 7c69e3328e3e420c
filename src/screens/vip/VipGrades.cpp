#include "screens/vip/VipGrades.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"

namespace {

QString Points(int64_t points) { return Formats::DecimalFormat(points); }

bool IsEndless(const VipLevelModel& level) { return level.max_point < level.min_point; } // the highest grade

QStringList AdvantagesOf(const VipLevelModel& level) {
    QStringList texts;
    for (const int32_t percentage :
         {level.purchase_chip_gift_percentage, level.purchase_ticket_gift_percentage, level.daily_bonus_gift_percentage,
          level.friend_chip_collect_gift_percentage, level.level_bonus_gift_percentage})
        texts += Localization::Localized("vip_center_advantages_percentage_format", {QString::number(percentage)});
    return texts << Localization::Localized(level.vip_customer_support ? "vip_center_advantages_yes"
                                                                       : "vip_center_advantages_no");
}

VipGradeRow RowOf(const VipLevelModel& level, int32_t number, const char* lineBreak) {
    const VipGradeType grade = VipGradeExtension::AsGradeType(level.level_name);
    VipGradeRow row;
    row.Number = number;
    row.Crown = VipGradeExtension::GetStringValue(grade).replace('_', '-');
    row.Title = Localization::Localized("vip_center_grade_x",
                                        {QString::number(number), VipGradeExtension::GetLocalizedString(grade)})
                    .replace("<br>", lineBreak);
    row.Advantages = AdvantagesOf(level);
    row.HasSupport = level.vip_customer_support;
    return row;
}

} // namespace

std::vector<VipGradeRow> VipGrades::Of(const VipModel& model) {
    std::vector<VipGradeRow> rows;
    const VipLevelModel* const own = model.GetCurrentLevel();
    if (!own)
        return rows;
    for (const VipLevelModel& level : *model.Levels) {
        VipGradeRow& row = rows.emplace_back(RowOf(level, static_cast<int32_t>(rows.size()) + 1, ""));
        row.IsOwn = &level == own;
        row.IsLocked = &level > own;
        if (!row.IsLocked) {
            row.Status = row.StatusInFront =
                Localization::Localized(row.IsOwn ? "vip_center_cell_now_tag" : "vip_center_active_past_tag");
            continue;
        }
        row.Status = Localization::Localized("vip_center_grade_points_centered", {Points(level.min_point)});
        row.StatusInFront = IsEndless(level)
                                ? row.Status
                                : Localization::Localized("vip_center_grade_points_x_tag",
                                                          {Points(level.min_point), Points(level.max_point)});
    }
    return rows;
}

std::vector<VipGradeRow> VipGrades::ByPoints(const VipModel& model) {
    std::vector<VipGradeRow> rows;
    if (!model.IsValid())
        return rows;
    for (const VipLevelModel& level : *model.Levels) {
        VipGradeRow& row = rows.emplace_back(RowOf(level, static_cast<int32_t>(rows.size()) + 1, "\n"));
        const int64_t points = model.User->point;
        row.IsOwn = points >= level.min_point && (IsEndless(level) || points <= level.max_point);
        row.Status = row.IsOwn ? Localization::Localized("vip_center_grade_active")
                               : Localization::Localized("vip_center_faq_title_x_points", {Points(level.min_point)});
    }
    return rows;
}

VipModel VipGrades::Sample() {
    VipModel model;
    model.User = VipUserModel{.point = 402, .level = "diamond"};
    model.Levels.emplace();
    int32_t start = 0;
    for (const char* name : {"bronze", "gold", "platinum", "emerald", "diamond", "ruby", "blue_diamond"}) {
        const int32_t end = (start + 100) / 100 * 100;
        model.Levels->push_back({name, start, end, 5, 5, 5, 5, 5, qstrcmp(name, "blue_diamond") == 0});
        start = end + 1;
    }
    return model;
}
