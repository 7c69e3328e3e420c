#include "screens/table/TimeBonusChest.h"

#include "engine/popups/InfoBar.h"
#include "engine/sound/AudioManager.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/lobby/TimeBonusHelper.h"
#include "game/messages/ProfileMessages.h"
#include "game/messages/TableMessages.h"
#include "game/table/AnyGame.h"

namespace {

constexpr auto coinsFly = 900ms;

} // namespace

TimeBonusChest::TimeBonusChest(TableScene scene) : _scene(scene) {
    GameService& game = _scene.client.game;
    AnyGame::OnStart(game, lifetime, [this](const GameStart&) { SetGameOn(true); });
    AnyGame::OnEnd(game, lifetime, [this] { SetGameOn(false); });
    game.On<ClaimTimeBonusResponse>(lifetime, [this](const ClaimTimeBonusResponse& claimed) { OnClaimed(claimed); });
    _scene.client.timeBonus.OnFinishCurrentPhase.Subscribe(lifetime, [this] {
        if (_isGameOn)
            _scene.client.timeBonus.StartTimeBonusPhase();
    });
    _scene.view.On(&TableView::timeBonusPressed, [this] { OnPressed(); });
}

TimeBonusChest::~TimeBonusChest() { _scene.client.timeBonus.StopTimeBonusTimer(); }

void TimeBonusChest::SetGameOn(bool isOn) {
    _isGameOn = isOn;
    if (isOn)
        _scene.client.timeBonus.StartTimeBonusPhase();
    else
        _scene.client.timeBonus.StopTimeBonusTimer();
}

void TimeBonusChest::OnPressed() {
    const auto& phase = _scene.client.timeBonus.Phase();
    if (!phase)
        return;
    if (phase->Seconds() == 0)
        _scene.client.game.Send(ClaimTimeBonusRequest());
    else if (phase->Reward < 1)
        InfoBar::Instance().TriggerMessage(Localization::Localized("time_bonus_not_active"));
    else
        InfoBar::Instance().TriggerMessage(Formats::ChipFormat(phase->Reward)
                                           + Localization::Localized("time_bonus_info_message"));
}

void TimeBonusChest::OnClaimed(const ClaimTimeBonusResponse& claimed) {
    if (!claimed.Result)
        return;
    if (_isGameOn)
        _scene.client.timeBonus.StartTimeBonusPhase();
    if (claimed.AddedChips <= 0)
        return;
    AudioManager::PlaySfx(SoundType::TimeBonusCoin, HapticPresetType::Pattern);
    Q_EMIT _scene.view.timeBonusCollected();
    _collected.Start(coinsFly, [reward = claimed.AddedChips] {
        InfoBar::Instance().TriggerMessage(
            Formats::ChipFormat(reward) + ' ' + Localization::Localized("time_bonus_collected"), InfoKind::Reward);
        AudioManager::PlaySfx(SoundType::InAppPurchase, HapticPresetType::LightImpact);
    });
}
