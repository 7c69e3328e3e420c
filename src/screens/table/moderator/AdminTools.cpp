#include "screens/table/moderator/AdminTools.h"

#include "game/connection/GameService.h"
#include "game/foundation/localization/Localization.h"
#include "game/messages/ProfileMessages.h"
#include "screens/table/felt/TableObjects.h"

#include <QClipboard>
#include <QGuiApplication>

#include <ranges>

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

void AdminView::SetTiles(const std::vector<int32_t>& tileIds, const ModeRules& rules, int32_t indicator,
                         int32_t counterValue) {
    constexpr size_t places = 32;
    _tiles.clear();
    for (const int32_t id : tileIds | std::views::take(places)) {
        const TilePtr tile = id < Tile::TileCount ? id < 0 ? nullptr : Tile::Make(id, indicator)
                                                  : Tile::MakeEmpty(); // just drawn, and still unknown
        _tiles += tile ? TableObjects::FaceOf(*tile, rules, indicator, true) : "";
    }
    _counter = QString::number(counterValue);
    Q_EMIT changed();
}

void AdminView::copyUserId() const { QGuiApplication::clipboard()->setText(_userId); }

PanelRow AdminTools::Row() {
    return {PanelName::AdminView,
            QUrl("qrc:/qt/qml/Okey/Table/moderator/AdminPanel.qml"),
            {Layer::GamePopup, 20},
            [](PanelView& panel) {
                auto& view = *qobject_cast<AdminView*>(&panel);
                view.SetUserInfo("-4021", "Kemal");
                view.SetTiles({0, 4, 8, -1, 52, 56, 60, -1, -1, 1, 5, 9, -1, 100, 30, 31, 2, 6, 10, 14},
                              ModeRules::Of(GameType::Basic), 5, 86);
            }};
}

void AdminTools::OnViewLoaded() {
    view->SetUserInfo(_player.UserId, _player.Name);
    On(&AdminView::sanctionPressed, [this](const Sanction& sanction) {
        _client.game.Send(AdminChangeUserStatusRequest{_player.UserId.toLongLong(), sanction.Status, sanction.Reason});
    });
    _client.game.On<AdminGetUserHandResponse>(view->lifetime, [this](const AdminGetUserHandResponse& hand) {
        if (hand.UserMeta)
            view->SetUserInfo(hand.UserMeta->UserId, hand.UserMeta->Name);
        view->SetTiles(hand.TileIds, _rules, _indicator, hand.CounterValue);
    });
    _client.game.Send(AdminGetUserHandRequest{_player.Position});
}

#include "moc_AdminTools.cpp"
