#include "screens/settings/StoreRatingPopup.h"

#include "engine/popups/InfoBar.h"
#include "game/foundation/localization/Localization.h"
#include "screens/doors/FeedbackVisit.h"

#include <QSysInfo>

namespace {

constexpr int fewestStarsForStore = 4;

} // namespace

void StoreRatingView::AskForOpinion() {
    _asksForOpinion = true;
    Q_EMIT changed();
}

PanelRow StoreRatingPopup::Row() {
    return {PanelName::StoreRatingPopup,
            QUrl("qrc:/qt/qml/Okey/Settings/StoreRatingPanel.qml"),
            {Layer::UI, 5},
            [](PanelView& panel) { panel.setProperty("rating", 4); }};
}

void StoreRatingPopup::OnViewLoaded() {
    On(&StoreRatingView::rated, [this](int stars) { Rate(stars); });
    On(&StoreRatingView::postponed, [this] {
        _rating.OnPostponed();
        Close();
    });
    On(&StoreRatingView::opinionPressed, [this] {
        Close();
        Visits::Open(FeedbackVisit{.ShowsTable = false});
    });
}

void StoreRatingPopup::Rate(int stars) {
    _rating.OnRated(stars);
    if (stars < fewestStarsForStore)
        return view->AskForOpinion();
    AskStore();
    Close();
}

// A desktop has no store in which the player could rate the game.
void StoreRatingPopup::AskStore() {
    _rating.store.StartInAppReview();
    if (QSysInfo::productType() != "android" && !_rating.store.requestFlow)
        InfoBar::Instance().TriggerMessage(Localization::Localized("ui_rating_no_store"), InfoKind::Good);
}

#include "moc_StoreRatingPopup.cpp"
