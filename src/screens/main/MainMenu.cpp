#include "screens/main/MainMenu.h"

#include "engine/kit/Portraits.h"
#include "engine/popups/InfoBar.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/protocol/RiskyMessages.h"
#include "game/protocol/SocialTableMessages.h"
#include "game/protocol/TournamentMessages.h"

namespace {

constexpr auto updateInterval = 10s;

struct ModeLook {
    MenuItemType type;
    const char* look;
    const char* title;
};
constexpr std::array looks{
    ModeLook{MenuItemType::ClassicRooms, "classic", "ui_menu_classic"},
    ModeLook{MenuItemType::VipRooms, "vip", "ui_menu_vip"},
    ModeLook{MenuItemType::TournamentSoloNoInc, "tournament", "ui_menu_tournament_solo"},
    ModeLook{MenuItemType::Risky, "risky", "ui_menu_risky"},
    ModeLook{MenuItemType::Vorid51, "training", "51_card_title"},
    ModeLook{MenuItemType::SocialRoom, "social", "ui_menu_social"},
};

std::vector<ModeRow> RowsOf(const std::vector<MenuItem>& items) {
    std::vector<ModeRow> rows;
    for (const ModeLook& look : looks) {
        const auto item =
            std::ranges::find(items, look.type, [](const MenuItem& each) { return MenuItemTypeForId(each.Id); });
        if (item != items.end())
            rows.push_back({static_cast<int32_t>(look.type), look.look, Localization::Localized(look.title),
                            Formats::DecimalFormat(item->NumberOfUsers)});
    }
    return rows;
}

} // namespace

void MainMenuView::SetUser(const User& user) {
    const auto required = double(std::max<int64_t>(user.RequiredExperienceForNextLevel, 1));
    _user = {Formats::NameFormat(user.Name),
             Portraits::NameOf(user.UserId),
             user.Level,
             std::clamp(double(user.LevelExperience) / required, 0.0, 1.0),
             Formats::ChipFormat(user.Chips),
             Formats::ChipFormat(user.Tickets)};
    Q_EMIT userChanged();
}

MainMenuController::MainMenuController(GameService& game, CurrentUser& user, std::vector<MenuItem> items)
    : _game(game),
      _user(user),
      _items(std::move(items)) {}

PanelRow MainMenuController::Row() {
    return {PanelName::MainPanel,
            QUrl("qrc:/qt/qml/Okey/Screens/Main/MainMenuPanel.qml"),
            {Layer::Background, 0},
            [](PanelView& panel) {
                auto& view = *qobject_cast<MainMenuView*>(&panel);
                User user;
                user.UserId = "7";
                user.Name = "Mert Özgüler";
                user.Chips = 128'450;
                user.Tickets = 14;
                user.Level = 24;
                user.LevelExperience = 62;
                user.RequiredExperienceForNextLevel = 100;
                view.SetUser(user);
                view.SetModes(RowsOf({{"CLASSIC_ROOMS", "", "", {}, 12'480},
                                      {"VIP_CLUBS", "", "", {}, 1'920},
                                      {"TOURNAMENT_SOLO", "", "", {}, 3'216},
                                      {"RIVUDOVO", "", "", {}, 2'054},
                                      {"RIVUDOVO_51", "", "", {}, 731},
                                      {"SOCIAL_ROOM", "", "", {}, 5'731}}));
            }};
}

void MainMenuController::OnViewLoaded() {
    view->SetUser(_user);
    view->SetModes(RowsOf(_items));
    view->playNowPressed.Subscribe(lifetime, [this] { _game.Send(PlayNowRequest()); });
    view->modePressed.Subscribe(lifetime, [this](MenuItemType type) { Open(type); });
    _game.On<UserInfoUpdateResponse>(lifetime, [this](const UserInfoUpdateResponse& update) {
        _user.Update(update);
        _user.ProcessValues();
        view->SetUser(_user);
    });
    _game.On<LobbyUpdateResponse>(lifetime, [this](const LobbyUpdateResponse& update) {
        for (const MenuItemStatus& status : update.MenuUserCount) {
            for (MenuItem& item : _items) {
                if (item.Id == status.Id)
                    item.NumberOfUsers = status.Users;
            }
        }
        view->SetModes(RowsOf(_items));
    });
    KeepUpToDate();
}

Task<void> MainMenuController::KeepUpToDate() {
    for (;;) {
        co_await Delay(updateInterval);
        if (_game.IsConnected())
            _game.Send(LobbyUpdateRequest());
    }
}

// Until the lobbies stand, each card seats the player at once.
void MainMenuController::Open(MenuItemType type) {
    switch (type) {
    case MenuItemType::ClassicRooms:
    case MenuItemType::VipRooms: {
        const auto item =
            std::ranges::find(_items, type, [](const MenuItem& each) { return MenuItemTypeForId(each.Id); });
        if (item != _items.end() && !item->Rooms.empty())
            _game.Send(JoinRoomRequest{item->Rooms.front()});
        return _game.Send(PlayNowRequest());
    }
    case MenuItemType::Risky:
        _game.Send(RiskyEnterRequest());
        return _game.Send(RiskyPlayNowRequest{1});
    case MenuItemType::Vorid51:
        _game.Send(Vorid51EnterRequest());
        return _game.Send(RiskyPlayNowRequest{1});
    case MenuItemType::SocialRoom:
        return _game.Send(CreateSocialTableRequest{1'000, true, false, false, 1});
    case MenuItemType::TournamentSoloNoInc:
        _game.Send(TournamentEnterRequest());
        _game.Send(TournamentJoinRoomRequest{1});
        return _game.Send(PlayNowRequest());
    default:
        break;
    }
}

#include "moc_MainMenu.cpp"
