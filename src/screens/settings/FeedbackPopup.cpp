#include "screens/settings/FeedbackPopup.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/EmailAddress.h"
#include "game/player/CurrentUser.h"
#include "screens/doors/TableDoor.h"

namespace {

constexpr auto menuLeaves = 250ms; // until the table's menu has gone

} // namespace

void FeedbackView::Show(const QString& email, bool isEmailKnown, const QString& message) {
    _email = email;
    _isEmailKnown = isEmailKnown;
    _message = message;
    Q_EMIT shown();
}

void FeedbackView::SetReady(bool isReady) {
    _isReady = isReady;
    Q_EMIT isReadyChanged();
}

PanelRow FeedbackPopup::Row() {
    return {PanelName::FeedbackPopupPanel,
            QUrl("qrc:/qt/qml/Okey/Settings/FeedbackPanel.qml"),
            {Layer::UI, 9},
            [](PanelView& panel) {
                qobject_cast<FeedbackView*>(&panel)->Show(
                    "mert@ornek.com", true,
                    "Dün akşam turnuvada bağlantım koptu. Geri döndüğümde oyun bitmişti, biletim de gitti.");
            }};
}

void FeedbackPopup::OnViewLoaded() {
    const QString& known = _client.user.Email;
    if (!known.isEmpty())
        _letter.email = known;
    view->Show(_letter.email, !known.isEmpty(), _letter.message);
    On(&FeedbackView::edited, [this](const QString& email, const QString& message) {
        _letter.email = email;
        _letter.message = message;
    });
    On(&FeedbackView::sendPressed, [this] { Send(); });
    if (_visit.ShowsTable && TableDoor::Instance().hasTable())
        TakePicture();
}

// Takes the screenshot before the form is shown.
Task<void> FeedbackPopup::TakePicture() {
    view->SetReady(false);
    co_await Delay(menuLeaves);
    _screenshot = _client.takeScreenshot();
    if (view)
        view->SetReady(true);
}

void FeedbackPopup::Send() {
    if (!ValidateEmail(_letter.email))
        return void(ShowBasicErrorPopup(Localization::Localized("invalid_email_error")));
    _letter.Send(_screenshot);
    Close();
}

#include "moc_FeedbackPopup.cpp"
