#include "screens/doors/TableCard.h"

#include "engine/kit/Portraits.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/lobby/RoomTexts.h"

namespace {

QString NameAt(const SeatPlayerInfo& seat) {
    if (seat.IsFree())
        return "";
    return Player{.UserId = *seat.UserId}.IsAIPlayer() ? Localization::Localized("player_computer")
                                                       : Faces::NameOf(*seat.UserId, seat.Name, TableCard::LongestName);
}

} // namespace

TableCard TableCard::Of(const TableStatus& table) {
    TableCard card;
    card.Title = table.TableId == 0 ? Localization::Localized("ui_lobby_table_free")
                                    : Localization::Localized("ui_lobby_table", {QString::number(table.TableId)});
    card.Bet = Formats::ChipFormat(table.Bet);
    card.Players = table.PlayersCount();
    card.SeatCount = static_cast<int32_t>(table.Users.size());
    card.Sign = table.VoiceChat ? "voice" : "";
    card.Settings = RoomTexts::SettingsOf(table, true);
    for (const SeatPlayerInfo& seat : table.Users) {
        if (seat.IsOwner)
            card.Owner = static_cast<int32_t>(card.Names.size());
        card.Names += NameAt(seat);
        card.UserIds += seat.UserId.value_or("");
    }
    return card;
}
