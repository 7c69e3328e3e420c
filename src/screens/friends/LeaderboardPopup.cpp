#include "screens/friends/LeaderboardPopup.h"

#include "engine/kit/Portraits.h"
#include "engine/popups/LoadingController.h"
#include "engine/popups/MessagePopup.h"
#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/foundation/web/ContentCalls.h"
#include "game/foundation/web/ContentRecords.h"
#include "game/foundation/web/WebService.h"
#include "game/lobby/RoomsManager.h"
#include "game/messages/LobbyMessages.h"
#include "game/player/CurrentUser.h"
#include "game/social/UserProfilePreferencesManager.h"
#include "screens/doors/ProfileVisit.h"

void LeaderboardView::Show(std::vector<LeaderboardRow> players, bool hasRoom) {
    _players.Set(std::move(players));
    _isThere = true;
    _hasRoom = hasRoom;
    Q_EMIT changed();
}

PanelRow LeaderboardPopup::Row() {
    return {PanelName::LeaderboardView,
            QUrl("qrc:/qt/qml/Okey/Friends/LeaderboardPanel.qml"),
            {Layer::UI, 8},
            [](PanelView& panel) {
                std::vector<LeaderboardRow> rows;
                int32_t rank = 0;
                for (const char* name : {"Elif Karadağ", "Hasan Çağlayan", "Mert Özgüler", "Kemal Amca", "Burak",
                                         "Nisa Tekin", "Ayşe Gül Yıldırımoğlu", "Zeynep"}) {
                    ++rank;
                    rows.push_back({rank, QString::number(-900000 - rank), name, Formats::ChipFormat(9'800'000 / rank),
                                    rank == 3});
                }
                qobject_cast<LeaderboardView*>(&panel)->Show(std::move(rows), true);
            }};
}

void LeaderboardPopup::OnViewLoaded() {
    On(&LeaderboardView::tabChosen, [this](int tab) { Choose(static_cast<LeaderBoardTab>(tab)); });
    On(&LeaderboardView::profilePressed,
       [this](const QString& userId) { Open(ProfileVisit{.UserId = userId, .Options = {.DisableAddFriend = true}}); });
    _client.profiles.OnChanged.Subscribe(view->lifetime, [this] {
        if (!_lists.empty())
            ShowPlayers();
    });
    Fetch();
}

Task<void> LeaderboardPopup::Fetch() {
    const Undo loading = LoadingController::Instance().Show();
    const RoomPtr room = _client.rooms.CurrentRoom();
    const auto answer =
        co_await _client.web.Ask<LeaderboardResponse>(WebCalls::Leaderboard, {{"room_id", room ? room->RoomId : 0}});
    if (!view)
        co_return;
    if (!answer) {
        Logger::Error("LeaderboardController : OnLeaderboardResponseFailure Error!");
        MessagePopup::ShowError(Localization::Localized("default_error_message"));
        Close();
        co_return;
    }
    const auto keep = [this](LeaderBoardTab tab, const std::vector<LeaderboardUser>& users) {
        for (const LeaderboardUser& user : users)
            _lists[tab].push_back({user.rank, QString::number(user.uid), user.name, user.chips});
    };
    keep(LeaderBoardTab::TopPlayers, answer->general_top_list);
    keep(LeaderBoardTab::DailyTopPlayers, answer->daily_top_list);
    ShowPlayers();
}

void LeaderboardPopup::Choose(LeaderBoardTab tab) {
    _tab = tab;
    if (tab == LeaderBoardTab::InRoomPlayers)
        FetchRoom();
    ShowPlayers();
}

// Loads the players of the room at each press on the tab, because they come and go.
Task<void> LeaderboardPopup::FetchRoom() {
    constexpr int32_t mostPlayers = 99;
    const Undo loading = LoadingController::Instance().Show();
    const auto answer = co_await _client.game.Ask<PlayersInRoomResponse>(PlayersInRoomsRequest{mostPlayers, 0});
    if (!answer.Success()) {
        ShowBasicErrorPopup(Localization::Localized("default_error_message"));
        co_return;
    }
    Players players;
    for (const UserMeta& user : answer.UserMetas)
        players.push_back({static_cast<int32_t>(players.size()) + 1, user.UserId, user.Name, user.Chips});
    _lists[LeaderBoardTab::InRoomPlayers] = std::move(players);
    if (view)
        ShowPlayers();
}

void LeaderboardPopup::ShowPlayers() {
    std::vector<LeaderboardRow> rows;
    for (const Player& player : _lists[_tab])
        rows.push_back({player.rank, player.userId, Faces::NameOf(player.userId, player.name),
                        Formats::ChipFormat(player.chips), player.userId == _client.user.UserId});
    view->Show(std::move(rows), _client.rooms.CurrentRoom() != nullptr);
}

#include "moc_LeaderboardPopup.cpp"
