/*
 * Fills the introduction panel with its sheet and records the player's acceptance before closing
 * the popup.
 */
#include "screens/campaigns/IntroductionPopup.h"

void IntroductionView::Show(const IntroductionSheet& sheet) {
    _sheet = sheet;
    Q_EMIT changed();
}

void IntroductionPopup::OnViewLoaded() {
    view->Show(_sheet);
    On(&IntroductionView::accepted, [this] {
        _isAccepted = true;
        Close();
    });
}

#include "moc_IntroductionPopup.cpp"
