#include "screens/table/AdminTools.h"

#include "game/foundation/localization/Localization.h"
#include "game/model/ProfileMessages.h"
#include "game/table/Tile.h"

#include <QClipboard>
#include <QGuiApplication>

void AdminView::SetUserInfo(const QString& userId, const QString& name) {
    _userId = userId;
    _name = name;
    _sanctions.Set({{Localization::Localized("ui_admin_chat_ban"), 70, 0},
                    {Localization::Localized("ui_admin_temporary_ban"), 80, 0},
                    {Localization::Localized("ui_admin_swear_ban"), 90, 0},
                    {Localization::Localized("ui_admin_collusion_ban"), 90, 4},
                    {Localization::Localized("ui_admin_complaint_ban"), 90, 10}});
    Q_EMIT changed();
}

void AdminView::SetTiles(const std::vector<int32_t>& tileIds, int32_t counterValue) {
    constexpr size_t places = 32;
    _tiles.clear();
    for (size_t i = 0; i < std::min(tileIds.size(), places); ++i) {
        const int32_t id = tileIds[i];
        _tiles += id < 0                         ? ""
                  : id >= Tile::FirstFakeJokerId ? "fake"
                                                 : Tile::Make(id, id)->ColorNumberFormat().replace(':', '-');
    }
    _counter = QString::number(counterValue);
    Q_EMIT changed();
}

void AdminView::copyUserId() const { QGuiApplication::clipboard()->setText(_userId); }

PanelRow AdminTools::Row() {
    return {PanelName::AdminView,
            QUrl("qrc:/qt/qml/Okey/Screens/Table/AdminPanel.qml"),
            {Layer::GamePopup, 20},
            [](PanelView& panel) {
                auto& view = *qobject_cast<AdminView*>(&panel);
                view.SetUserInfo("-4021", "Kemal");
                view.SetTiles({0, 4, 8, -1, 52, 56, 60, -1, -1, 1, 5, 9, -1, 100, 30, 31, 2, 6, 10, 14}, 86);
            }};
}

void AdminTools::OnViewLoaded() {
    view->SetUserInfo(_player.UserId, _player.Name);
    view->closePressed.Subscribe(lifetime, [this] { Close(); });
    view->sanctionPressed.Subscribe(lifetime, [this](const Sanction& sanction) {
        _game.Send(AdminChangeUserStatusRequest{_player.UserId.toLongLong(), sanction.Status, sanction.Reason});
    });
    _game.On<AdminGetUserHandResponse>(lifetime, [this](const AdminGetUserHandResponse& hand) {
        if (hand.UserMeta)
            view->SetUserInfo(hand.UserMeta->UserId, hand.UserMeta->Name);
        view->SetTiles(hand.TileIds, hand.CounterValue);
    });
    _game.Send(AdminGetUserHandRequest{_player.Position});
}

#include "moc_AdminTools.cpp"
