#include "screens/doors/PasswordPopup.h"

#include "screens/doors/FriendsTableDoor.h"

void PasswordView::OnWrongPasswordEntered() {
    _isWrong = true;
    Q_EMIT changed();
}

void PasswordView::confirm(const QString& password) {
    if (const auto code = FriendsTableDoor::CodeOf(password))
        Q_EMIT confirmed(*code);
}

PanelRow PasswordPopup::Row() {
    return {PanelName::SocialRoomEnterPasswordPopupView,
            QUrl("qrc:/qt/qml/Okey/Doors/PasswordPanel.qml"),
            {Layer::UI, 5},
            [](PanelView& panel) { qobject_cast<PasswordView*>(&panel)->OnWrongPasswordEntered(); }};
}

void PasswordPopup::OnViewLoaded() {
    On(&PasswordView::confirmed, [this](int32_t password) { Join(password); });
}

Task<void> PasswordPopup::Join(int32_t password) {
    const auto reason = co_await FriendsTableDoor::Instance().Try(password);
    if (reason != JoinSocialTableRejectReason::CANNOT_FIND_TABLE)
        Close();
    else if (view)
        view->OnWrongPasswordEntered();
}

#include "moc_PasswordPopup.cpp"
