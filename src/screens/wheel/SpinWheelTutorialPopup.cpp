#include "screens/wheel/SpinWheelTutorialPopup.h"

#include "engine/sound/AudioManager.h"
#include "game/events/SpinWheelManager.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "screens/wheel/SpinWheelController.h"

void SpinWheelTutorialView::Show(const QString& look, std::chrono::seconds rest) {
    _look = look;
    _timeLeft = Localization::Localized("spin_wheel_hud_logo_finish_to_text",
                                        {Formats::FormatTime(rest.count(), false, "", "{0}:{1}:{2}")});
    Q_EMIT changed();
}

PanelRow SpinWheelTutorialPopup::Row() {
    return {PanelName::SpinWheelTutorialPopupView,
            QUrl("qrc:/qt/qml/Okey/Wheel/SpinWheelTutorialPanel.qml"),
            {Layer::UI, 8},
            [](PanelView& panel) { qobject_cast<SpinWheelTutorialView*>(&panel)->Show("ice", 62h + 35min); }};
}

void SpinWheelTutorialPopup::OnViewLoaded() {
    SpinWheelService& wheel = _client.wheel.league;
    const auto show = [this, &wheel] {
        view->Show(SpinWheelController::ArtOf(wheel.GetCurrentStep().Theme()), wheel.RemainingTime());
    };
    show();
    _second.EachSecond(show);
    wheel.analytics.TriggerTutorialPopupEvent("seen");
    wheel.OnEventFinished.Subscribe(view->lifetime, [this] { Close(); });
    On(&SpinWheelTutorialView::wheelPressed, [this, &wheel] {
        AudioManager::PlayHaptic(HapticPresetType::LightImpact);
        wheel.analytics.TriggerTutorialPopupEvent("click");
        _isWheelWanted = true;
        Close();
    });
}

void SpinWheelTutorialPopup::OnClosed() {
    _second.Cancel();
    _client.wheel.league.analytics.TriggerTutorialPopupEvent("close");
}

#include "moc_SpinWheelTutorialPopup.cpp"
