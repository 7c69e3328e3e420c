#include "screens/campaigns/DailyBonusPopup.h"

#include "engine/sound/AudioManager.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/social/GameFeaturesManager.h"
#include "screens/doors/VideoDoor.h"
#include "screens/hud/HudController.h"

BonusSheet BonusSheet::Of(const DailyBonusResponse& bonus, const VipModel& vip, bool hasVideos, bool isMultiplied,
                          int32_t multiplier) {
    const int64_t total = !isMultiplied     ? bonus.total_daily_bonus
                          : multiplier == 0 ? 0
                                            : bonus.total_daily_bonus / multiplier;
    BonusSheet sheet{.Level = Formats::ChipFormat(bonus.level_daily_bonus),
                     .Friends = Formats::ChipFormat(bonus.friends_daily_bonus),
                     .Today = Formats::ChipFormat(bonus.day_by_day_bonus),
                     .Tomorrow = Formats::ChipFormat(bonus.day_by_day_bonus_next_day),
                     .Total = Formats::ChipFormat(total),
                     .Reward = Formats::ChipFormat(bonus.TotalDailyBonus()),
                     .Multiplier = !isMultiplied     ? 0
                                   : multiplier == 2 ? 2
                                                     : 3};
    if (vip.IsValid()) {
        const VipGradeType grade = VipGradeExtension::AsGradeType(vip.User->level);
        sheet.Vip = static_cast<int>(grade) + 1;
        sheet.VipName = Localization::Localized(
            "vip_friends_invite_grade_x", {QString::number(sheet.Vip), VipGradeExtension::GetLocalizedString(grade)});
        if (const VipLevelModel* level = vip.GetCurrentLevel(); level && level->daily_bonus_gift_percentage > 0)
            sheet.VipPercent =
                '+' + Localization::Localized("percentage_text", {QString::number(level->daily_bonus_gift_percentage)});
    }
    if (hasVideos && bonus.TotalDailyBonusByAd() > 0 && bonus.total_daily_bonus_by_unity_percentage > 0) {
        sheet.VideoReward = Formats::ChipFormat(bonus.TotalDailyBonusByAd());
        sheet.VideoPercent = '+'
                             + Localization::Localized("percentage_text",
                                                       {QString::number(bonus.total_daily_bonus_by_unity_percentage)});
    }
    return sheet;
}

void DailyBonusView::Show(const BonusSheet& sheet) {
    _sheet = sheet;
    Q_EMIT changed();
}

PanelRow DailyBonusPopup::Row() {
    return {PanelName::DailyBonusView,
            QUrl("qrc:/qt/qml/Okey/Campaigns/DailyBonusPanel.qml"),
            {Layer::UI, 9},
            [](PanelView& panel) {
                const DailyBonusResponse bonus{.total_daily_bonus = 12'000,
                                               .total_daily_bonus_by_unity = 18'000,
                                               .total_daily_bonus_by_unity_percentage = 50,
                                               .additional_bonus_to_main_bonus_by_vip = 2'400,
                                               .friends_daily_bonus = 800,
                                               .day_by_day_bonus = 2'000,
                                               .day_by_day_bonus_next_day = 2'500,
                                               .level_daily_bonus = 1'200};
                const VipModel vip{
                    VipUserModel{5'600, "emerald"},
                    std::vector<VipLevelModel>{{.level_name = "emerald", .daily_bonus_gift_percentage = 20}}};
                qobject_cast<DailyBonusView*>(&panel)->Show(BonusSheet::Of(bonus, vip, true, true, 3));
            }};
}

void DailyBonusPopup::OnViewLoaded() {
    Fill();
    On(&DailyBonusView::claimed, [this] { Claim(ClaimType::ClaimRequest); });
    On(&DailyBonusView::videoPressed, [this] { Watch(); });
    On(&DailyBonusView::multiplierLanded, [] { AudioManager::PlaySfx(SoundType::RiskyHitBonus); });
}

void DailyBonusPopup::Fill() {
    if (!_bonus.Answer())
        return; // the player has logged out
    const auto& package = _client.features.DailyBonusExtraChipPackage().data;
    view->Show(BonusSheet::Of(*_bonus.Answer(), _bonus.Vip(), VideoDoor::Instance().HasVideos(), _bonus.HasMultiplier(),
                              package ? package->multiplier : 0));
}

// If the service fails after a whole video, the next press claims the gift without another video.
Task<void> DailyBonusPopup::Watch() {
    if (!_hasWatched)
        _hasWatched = co_await VideoDoor::Instance().Watch(RewardedVideoType::DailyBonus) == RewardedAdResult::Rewarded;
    if (_hasWatched && view)
        Claim(ClaimType::ClaimWithAdRequest);
}

Task<void> DailyBonusPopup::Claim(ClaimType type) {
    if (std::exchange(_isClaiming, true))
        co_return;
    _held = HudController::HoldBalances();
    const auto paid = co_await _bonus.Claim(type);
    _isClaiming = false;
    if (!paid)
        _held = {};
    if (!paid && !_bonus.IsWaiting()) {
        if (view)
            co_await Ask(_bonus.WhyNot());
        Close();
    }
    if (!paid || !view)
        co_return;
    _chips = type == ClaimType::ClaimWithAdRequest ? paid->TotalDailyBonusByAd() : paid->TotalDailyBonus();
    const QString next = QString(paid->next_bonus_date).replace(' ', QChar::Nbsp); // day and hour stay on one line
    co_await Ask(
        Question::Success(Localization::Localized("daily_bonus_claim_message", {Formats::ChipFormat(_chips), next})));
    Close();
}

#include "moc_DailyBonusPopup.cpp"
