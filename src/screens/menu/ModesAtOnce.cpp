#include "screens/menu/ModesAtOnce.h"

#include "game/LoginIdentity.h"
#include "game/foundation/localization/Localization.h"
#include "game/lobby/RoomsManager.h"
#include "game/messages/RiskyMessages.h"
#include "game/messages/TournamentMessages.h"
#include "game/player/CurrentUser.h"
#include "screens/doors/TableDoor.h"

ModesAtOnce::ModesAtOnce(Client& client) : _client(client) {
    client.loggedIn.Subscribe(lifetime, [this](const LoginResponse& login) { _riskyInfo = login.RiskyInfo; });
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
    AddTimed(
        {.Type = MenuItemType::Risky,
         .Look = "risky",
         .Title = "ui_menu_risky",
         .Enter = [] { TableDoor::Instance().Ask(RiskyEnterRequest(), RiskyPlayNowRequest{1}); },
         .LockTitle = "risky_restriction_popup_title"},
        [this]() -> const auto& { return _client.rooms.RiskyEvents(); }, &RiskyInfo::LevelRestriction);
    AddTimed(
        {.Type = MenuItemType::Vorid51,
         .Look = "training",
         .Title = "51_card_title",
         .Enter = [] { TableDoor::Instance().Ask(Vorid51EnterRequest(), RiskyPlayNowRequest{1}); },
         .LockTitle = "vorid51_restriction_popup_title"},
        [this]() -> const auto& { return _client.rooms.Vorid51Events(); }, &RiskyInfo::LevelRestrictionVorid51);
    cards.Add({.Type = MenuItemType::TournamentTeam, .Look = "tournament", .Title = "ui_menu_tournament_team"});
    cards.Add({.Type = MenuItemType::TournamentSoloInc,
               .Look = "tournament",
               .Title = "ui_menu_tournament_rising",
               .IsThere = [](const MenuItem& item) { return !item.Rooms.empty(); }});
}

void ModesAtOnce::AddTimed(ModeCard card, std::function<const std::vector<LiveEventController>&()> times,
                           int32_t RiskyInfo::* level) {
    card.Time = [times] { return LiveEventController::First(times()); };
    card.IsThere = [time = card.Time](const MenuItem&) { return time().has_value(); };
    card.Lock = [this, time = card.Time, level] {
        if (_client.user.Level < _riskyInfo.*level)
            return Localization::Localized("open_at_x_level", {QString::number(_riskyInfo.*level)});
        const auto event = time();
        return event && !event->CurrentlyActive() ? event->GetShortInfo() : QString();
    };
    ModeCards::Instance().Add(std::move(card));
}
