#include "screens/lobby/PasswordPopup.h"

#include "engine/popups/LoadingController.h"
#include "game/foundation/localization/Localization.h"
#include "game/protocol/SocialTableMessages.h"

void PasswordView::OnWrongPasswordEntered() {
    _isWrong = true;
    Q_EMIT changed();
}

PanelRow PasswordPopup::Row() {
    return {PanelName::SocialRoomEnterPasswordPopupView,
            QUrl("qrc:/qt/qml/Okey/Screens/Lobby/PasswordPanel.qml"),
            {Layer::UI, 20},
            [](PanelView& panel) { qobject_cast<PasswordView*>(&panel)->OnWrongPasswordEntered(); }};
}

void PasswordPopup::OnViewLoaded() {
    view->closePressed.Subscribe(view->lifetime, [this] { Close(); });
    view->confirmed.Subscribe(view->lifetime, [this](int32_t password) { Join(password); });
}

bool PasswordPopup::OnBack() {
    Close();
    return true;
}

Task<void> PasswordPopup::Join(int32_t password) {
    const Undo loading = LoadingController::Instance().Show();
    JoinSocialTableRequest request;
    request.Password = password;
    const auto joined = co_await _game.Ask<JoinSocialTableResponse>(request);
    if (joined.ErrorCode == static_cast<int32_t>(JoinSocialTableRejectReason::CANNOT_FIND_TABLE)) {
        if (view)
            view->OnWrongPasswordEntered();
        co_return;
    }
    if (!joined.Success())
        ShowBasicErrorPopup(Localization::Localized("join_table_error"));
    else
        Close();
}

#include "moc_PasswordPopup.cpp"
