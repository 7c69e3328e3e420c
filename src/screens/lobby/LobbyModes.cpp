#include "screens/lobby/LobbyModes.h"

#include "engine/popups/MessagePopup.h"
#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "screens/doors/Foyer.h"
#include "screens/doors/PasswordPopup.h"
#include "screens/lobby/CreateTablePopup.h"
#include "screens/lobby/LobbyController.h"
#include "screens/lobby/RoomSelectionPopup.h"

LobbyModes::LobbyModes(Client& client) : _client(client) {
    client.loggedIn.Subscribe(lifetime,
                              [this](const LoginResponse& login) { _restriction = login.TableJoinRestriction; });
    ModeCards& cards = ModeCards::Instance();
    cards.Add({.Type = MenuItemType::ClassicRooms,
               .Look = "classic",
               .Title = "ui_menu_classic",
               .Enter = [this] { SelectRoom(_client.rooms.GetClassicRooms()); },
               .Lock = [this] { return LockOfRooms(); }});
    cards.Add({.Type = MenuItemType::VipRooms,
               .Look = "vip",
               .Title = "ui_menu_vip",
               .Enter = [this] { SelectRoom(_client.rooms.GetSpecialRooms()); },
               .Lock = [this] { return LockOfRooms(); }});
    cards.Add({.Type = MenuItemType::SocialRoom,
               .Look = "social",
               .Title = "ui_menu_social",
               .Enter = [this] { MeetFriends(); },
               .IsThere = [this](const MenuItem&) { return _client.rooms.GetSocialRoom() != nullptr; },
               .Lock = [this] { return LockAmongFriends(); }});
}

QString LobbyModes::LockOfRooms() const {
    const bool isLocked = _restriction.Active && _client.user.Level < _restriction.MaxLevel
                          && _client.user.UserBoughtChips < _restriction.MaxBoughtChips;
    return isLocked ? Localization::Localized("open_at_x_level", {QString::number(_restriction.MaxLevel)}) : "";
}

QString LobbyModes::LockAmongFriends() const {
    const RoomPtr room = _client.rooms.GetSocialRoom();
    return room && _client.user.Level < room->MinLevel
               ? Localization::Localized("open_at_x_level", {QString::number(room->MinLevel)})
               : "";
}

void LobbyModes::SelectRoom(std::vector<Room> rooms) {
    if (rooms.empty())
        return Logger::Error("[LobbyModes]::SelectRoom there is no room of this kind");
    const auto popup = Make<RoomSelectionPopup>(_client, std::move(rooms));
    popup->entered.Subscribe(lifetime, [this](const JoinRoomResponse& joined) { EnterLobby(joined); });
    popup->opponentWanted.Subscribe(lifetime, [] {
        if (Foyer::Instance().HasChipsToPlay())
            TableDoor::Instance().PlayNow(game_start_location::play_now_lobby);
    });
    ModeCards::Instance().popupEntered.Raise(popup);
}

void LobbyModes::EnterLobby(const JoinRoomResponse& joined) {
    const RoomPtr room = _client.rooms.GetRoom(joined.RoomId);
    if (!room) {
        Logger::Error("[LobbyModes]::EnterLobby the server has led into an unknown room");
        return _client.game.Send(LeaveRoomRequest());
    }
    const auto lobby = Make<LobbyController>(_client, joined, *room);
    Foyer::Instance().EnterLobby(lobby, [lobby = lobby.get()] { return lobby->MayReturn(); });
}

// Tables among friends are in no list: the player creates one, or enters the code of a friend's.
Task<void> LobbyModes::MeetFriends() {
    const auto question = Make<MessagePopup>(Question{.title = Localization::Localized("ui_menu_social"),
                                                      .message = Localization::Localized("ui_menu_social_question"),
                                                      .mainAnswer = Localization::Localized("ui_menu_create_table"),
                                                      .otherAnswer = Localization::Localized("ui_menu_enter_code"),
                                                      .closesWithBackKey = true,
                                                      .otherKind = "gold"});
    ModeCards::Instance().popupEntered.Raise(question);
    const Answer answer = co_await question->GetAnswer();
    if (answer == Answer::Other)
        ModeCards::Instance().popupEntered.Raise(Make<PasswordPopup>());
    if (answer == Answer::Main && TableDoor::Instance().MayCreateAmongFriends())
        ModeCards::Instance().popupEntered.Raise(
            Make<CreateTablePopup>(_client, std::vector{*_client.rooms.GetSocialRoom()}, true));
}
