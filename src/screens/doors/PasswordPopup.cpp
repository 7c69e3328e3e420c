#include "screens/doors/PasswordPopup.h"

#include "engine/popups/LoadingController.h"
#include "engine/popups/MessagePopup.h"
#include "game/connection/GameService.h"
#include "game/foundation/localization/Localization.h"
#include "game/messages/SocialTableMessages.h"
#include "screens/doors/TableDoor.h"

namespace {

const char* TextOf(JoinSocialTableRejectReason reason) {
    switch (reason) {
    case JoinSocialTableRejectReason::NOT_ENOUGH_CHIPS:
        return "social_package_room_enter_not_enough_chips";
    case JoinSocialTableRejectReason::OWNER_NOT_ON_THE_TABLE:
        return "social_package_room_enter_owner_not_found_on_table";
    case JoinSocialTableRejectReason::TABLE_IS_FULL:
        return "social_package_room_enter_table_is_full";
    case JoinSocialTableRejectReason::NOT_ENOUGH_LEVEL:
        return "social_package_room_enter_not_enough_level";
    default:
        return nullptr;
    }
}

} // namespace

void PasswordView::OnWrongPasswordEntered() {
    _isWrong = true;
    Q_EMIT changed();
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
    const Undo loading = LoadingController::Instance().Show();
    JoinSocialTableRequest request;
    request.Password = password;
    const auto joined = co_await _client.game.Ask<JoinSocialTableResponse>(request);
    const auto reason = static_cast<JoinSocialTableRejectReason>(joined.ErrorCode);
    if (reason == JoinSocialTableRejectReason::CANNOT_FIND_TABLE) {
        if (view)
            view->OnWrongPasswordEntered();
        co_return;
    }
    Close();
    if (joined.Success())
        co_return;
    if (const char* text = TextOf(reason))
        MessagePopup::ShowError(Localization::Localized(text));
    else
        TableDoor::Instance().ExplainRefusal();
}

#include "moc_PasswordPopup.cpp"
