#include "screens/tutorial/LessonEndPopup.h"

#include "game/foundation/localization/Localization.h"

namespace {

const char* TextOf(LessonKind lesson) {
    return lesson == LessonKind::Risky        ? "risky_tutorial_final_page_text"
           : lesson == LessonKind::Tournament ? "tournament_tutorial_final_page_text"
                                              : "tutorial_final_page_text";
}

} // namespace

void LessonEndView::Show(const QString& text, bool mayPlayOn) {
    _text = text;
    _mayPlayOn = mayPlayOn;
    Q_EMIT changed();
}

PanelRow LessonEndPopup::Row() {
    return {PanelName::TutorialEndView,
            QUrl("qrc:/qt/qml/Okey/Tutorial/LessonEndPanel.qml"),
            {Layer::UI, 7},
            [](PanelView& panel) {
                qobject_cast<LessonEndView*>(&panel)->Show(Localization::Localized(TextOf(LessonKind::FirstGame)),
                                                           true);
            }};
}

void LessonEndPopup::OnViewLoaded() {
    view->Show(Localization::Localized(TextOf(_lesson)), _mayPlayOn);
    On(&LessonEndView::playPressed, [this] { _chosen.Set(_mayPlayOn ? LessonEnd::PlayOn : LessonEnd::Menu); });
    On(&LessonEndView::menuPressed, [this] { _chosen.Set(LessonEnd::Menu); });
}

// The back key leads to the menu. After the very first game, only the button leads on.
bool LessonEndPopup::OnBack() {
    if (_mayPlayOn || _lesson != LessonKind::FirstGame)
        _chosen.Set(LessonEnd::Menu);
    return true;
}

#include "moc_LessonEndPopup.cpp"
