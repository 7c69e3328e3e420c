#include "screens/login/AccountSelectPopup.h"

#include "game/foundation/util/Formats.h"

void AccountSelectView::SetGuestUsers(const std::vector<ExistingGuestUser>& users) {
    std::vector<AccountRow> rows;
    for (const ExistingGuestUser& user : users)
        rows.push_back({user.user_info.name, Formats::ChipFormat(user.user_info.chips), user.user_info.level});
    _accounts.Set(std::move(rows));
}

PanelRow AccountSelectPopup::Row() {
    return {
        PanelName::LinkIdentitySelectAccountPopup,
        QUrl("qrc:/qt/qml/Okey/Login/AccountSelectPanel.qml"),
        {Layer::UI, 5},
        [](PanelView& view) {
            qobject_cast<AccountSelectView*>(&view)->SetGuestUsers(
                {{"", "", "", {"-5", "Misafir 1204", 50'000, 1}}, {"", "", "", {"-9", "Mert Özgüler", 1'284'500, 24}}});
        }};
}

void AccountSelectPopup::OnViewLoaded() {
    view->SetGuestUsers(_users);
    On(&AccountSelectView::accountPressed, [this](int account) {
        Close();
        _choice.Set(_users.at(static_cast<size_t>(account)).device_id);
    });
}

#include "moc_AccountSelectPopup.cpp"
