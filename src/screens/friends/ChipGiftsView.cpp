#include "screens/friends/ChipGiftsView.h"

#include "game/foundation/localization/Localization.h"
#include "game/player/VipService.h"

void ChipGiftsView::Show(std::vector<ChipGiftRow> friends, int64_t giftChips, bool hasGifts) {
    if (friends != _friends.Rows())
        _friends.Set(std::move(friends));
    _giftChips = static_cast<double>(giftChips);
    _hasGifts = hasGifts;
    Q_EMIT changed();
}

void ChipGiftsView::ShowVip(const VipModel& model) {
    const VipLevelModel* level = model.GetCurrentLevel();
    if (!level || level->friend_chip_collect_gift_percentage < 1)
        return;
    const VipGradeType grade = VipGradeExtension::AsGradeType(level->level_name);
    const QString percentage = QString::number(level->friend_chip_collect_gift_percentage);
    _vipGrade = static_cast<int>(grade) + 1;
    _vipName = Localization::Localized("vip_friends_invite_grade_x",
                                       {QString::number(_vipGrade), VipGradeExtension::GetLocalizedString(grade)});
    _vipText = Localization::Localized("vip_friends_invite_description", {percentage});
    _vipBonus = Localization::Localized("vip_friends_invite_percentage", {percentage});
    Q_EMIT changed();
}

#include "moc_ChipGiftsView.cpp"
