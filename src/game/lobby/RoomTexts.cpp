#include "game/lobby/RoomTexts.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"

namespace {

QString FamilyOf(const Room& room) {
    const auto text = [](const char* key) { return Localization::Localized(key); };
    return room.IsSocial()    ? text("social_package_lobby_room_card_title")
           : room.IsSpecial() ? text("room_card_vip") + ' ' + text("room_card_vip_clubs")
                              : text("room_card_classic") + ' ' + text("room_card_classic_rooms");
}

} // namespace

QString RoomTexts::NameOf(const BaseRoom& room) {
    return Localization::Localized("room_name_" + QByteArray::number(qlonglong(room.RoomId)));
}

QVariantMap RoomTexts::Of(const Room& room) {
    return {{"name", NameOf(room)},
            {"family", FamilyOf(room)},
            {"online", Localization::Localized("ccu_text2", {Formats::ChipFormat(room.Users)})},
            {"isSpecial", room.IsSpecial()}};
}

QStringList RoomTexts::SettingsOf(const TableStatus& table, bool isBrief) {
    const auto text = [](const char* key) { return Localization::Localized(key); };
    QStringList words{text(table.Team ? "team_game_lower" : "solo_game_lower"), Formats::RoundFormat(table.MaxRound)};
    if (table.Help || !isBrief)
        words += text(table.Help ? "help_game_lower" : "no_help_game_lower");
    if (table.Inc || !isBrief)
        words += text(table.Inc ? "incremental_game_lower" : "non_incremental_game_lower");
    return words;
}
