#include "screens/login/LegalPopup.h"

#include "engine/popups/LoadingController.h"
#include "engine/popups/WebPage.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/web/WebService.h"
#include "game/player/CorvaneServices.h"
#include "game/player/analytics/Analytics.h"

namespace {

QString Or(const QString& text, const char* key) { return text.isEmpty() ? Localization::Localized(key) : text; }

} // namespace

void LegalView::SetUserLegalText(const UserLegalText& text) {
    _title = Or(text.Title, "ui_legal_title");
    _message = Or(text.Message, "ui_legal_text");
    _terms = Or(text.TosButton, "ui_legal_terms");
    _privacy = Or(text.PpButton, "ui_legal_privacy");
    _accept = Or(text.Button, "ui_legal_accept");
    Q_EMIT changed();
}

PanelRow LegalPopup::Row() {
    return {PanelName::LegalPopupView,
            QUrl("qrc:/qt/qml/Okey/Login/LegalPanel.qml"),
            {Layer::UI, 5},
            [](PanelView& view) { qobject_cast<LegalView*>(&view)->SetUserLegalText({}); }};
}

void LegalPopup::OnViewLoaded() {
    view->SetUserLegalText(_client.corvane.UserLegal.Text.value_or(UserLegalText()));
    On(&LegalView::termsPressed, [this] { WebPage::Open(LegalLinks::Tos(_client.web.WebSite())); });
    On(&LegalView::privacyPressed, [this] { WebPage::Open(LegalLinks::Pp(_client.web.WebSite())); });
    On(&LegalView::acceptPressed, [this] { Agree(); });
    Analytics::OnTosShown();
}

Task<void> LegalPopup::Agree() {
    const Undo loading = LoadingController::Instance().Show();
    CorvaneServices& services = _client.corvane;
    if (!co_await services.AcceptLegal(LegalType::All, CorvaneServices::RequestLocationGameStart))
        co_return; // the player may press again
    Analytics::OnTosAccepted();
    Close();
}

#include "moc_LegalPopup.cpp"
