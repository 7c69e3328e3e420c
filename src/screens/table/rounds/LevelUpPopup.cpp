#include "screens/table/rounds/LevelUpPopup.h"

#include "engine/sound/AudioManager.h"
#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"

void LevelUpView::Show(const QString& userName, const LevelUp& levelUp, const VipModel& vipModel) {
    _message = Localization::Fill("{0} {1}", {Formats::NameFormat(userName), Localization::Localized("chat_congrats")});
    _startLevel = levelUp.StartLevel;
    _endLevel = levelUp.EndLevel;
    _reward = Formats::ChipFormat(levelUp.Reward);
    if (const VipLevelModel* level = vipModel.GetCurrentLevel()) {
        const VipGradeType grade = VipGradeExtension::AsGradeType(level->level_name);
        _vipGrade = static_cast<int>(grade) + 1;
        _vipGradeText = Localization::Localized(
            "vip_friends_invite_grade_x", {QString::number(_vipGrade), VipGradeExtension::GetLocalizedString(grade)});
        const auto bonus = level->level_bonus_gift_percentage;
        if (bonus > 0)
            _vipBonus = Localization::Localized("vip_level_up_level_bonus_percentage", {QString::number(bonus)});
    } else {
        Logger::Error("[LevelUpAnimationView]::SetVip vipModel is null.");
    }
    Q_EMIT changed();
}

PanelRow LevelUpPopup::Row() {
    return {PanelName::LevelUpAnimationView,
            QUrl("qrc:/qt/qml/Okey/Table/rounds/LevelUpPanel.qml"),
            {Layer::UI, 10},
            [](PanelView& panel) {
                const VipLevelModel level{.level_name = "emerald", .level_bonus_gift_percentage = 30};
                qobject_cast<LevelUpView*>(&panel)->Show("Mert Yılmaz", {24, 25, 12'500},
                                                         {VipUserModel{5'000, "emerald"}, std::vector{level}});
            }};
}

void LevelUpPopup::OnViewLoaded() {
    view->Show(_userName, _levelUp, _vipModel);
    AudioManager::PlaySfx(SoundType::LevelUp);
    On(&LevelUpView::collectPressed, [this] { Close(); });
}

#include "moc_LevelUpPopup.cpp"
