#include "screens/menu/ModesAtOnce.h"

#include "game/LoginIdentity.h"
#include "game/messages/TournamentMessages.h"
#include "screens/doors/TableDoor.h"

ModesAtOnce::ModesAtOnce(Client& client) {
    ModeCards& cards = ModeCards::Instance();
    cards.Add({.Type = MenuItemType::TournamentSoloNoInc,
               .Look = "tournament",
               .Title = "ui_menu_tournament_solo",
               .Enter =
                   [&client] {
                       constexpr int64_t amateurs = 28;
                       TableDoor::Instance().Ask(IdentityOf<TournamentEnterRequest>(client), TournamentResetRequest(),
                                                 TournamentJoinRoomRequest{amateurs}, PlayNowRequest());
                   },
               .LockTitle = "tournament_restriction_popup_title"});
    cards.Add({.Type = MenuItemType::TournamentTeam, .Look = "tournament", .Title = "ui_menu_tournament_team"});
    cards.Add({.Type = MenuItemType::TournamentSoloInc,
               .Look = "tournament",
               .Title = "ui_menu_tournament_rising",
               .IsThere = [](const MenuItem& item) { return !item.Rooms.empty(); }});
}
