#include "screens/table/LevelUpPopup.h"

#include "engine/sound/AudioManager.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"

void LevelUpView::Show(const QString& userName, const LevelUp& levelUp) {
    _message = Formats::NameFormat(userName) + ' ' + Localization::Localized("chat_congrats");
    _startLevel = levelUp.StartLevel;
    _endLevel = levelUp.EndLevel;
    _reward = Formats::ChipFormat(levelUp.Reward);
    Q_EMIT changed();
}

PanelRow LevelUpPopup::Row() {
    return {PanelName::LevelUpAnimationView,
            QUrl("qrc:/qt/qml/Okey/Screens/Table/LevelUpPanel.qml"),
            {Layer::UI, 40},
            [](PanelView& panel) { qobject_cast<LevelUpView*>(&panel)->Show("Mert Yılmaz", {24, 25, 12'500}); }};
}

void LevelUpPopup::OnViewLoaded() {
    view->Show(_userName, _levelUp);
    AudioManager::PlaySfx(SoundType::LevelUp);
    view->collectPressed.Subscribe(lifetime, [this] { Close(); });
}

#include "moc_LevelUpPopup.cpp"
