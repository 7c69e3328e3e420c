#include "screens/risky/RiskyLobbyView.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/lobby/RoomRules.h"

void RiskyLobbyView::UpdateRooms(const QString& mode, const QString& title, const std::vector<RiskyRoom>& rooms) {
    const auto text = [](const char* key) { return Localization::Localized(key); };
    std::vector<RiskyRoomRow> rows;
    for (const RiskyRoom& room : rooms) {
        const int32_t most = RoomRules::MinBet(room);
        rows.push_back({Formats::DecimalFormat(room.Bet),
                        Formats::DecimalFormat(room.MinChips),
                        most == 0 ? "" : Formats::DecimalFormat(most),
                        {text(room.Team ? "team_game_lower" : "solo_game_lower"),
                         QString::number(room.MaxRound) + ' ' + text("game_round_lower"),
                         text(room.Help ? "help_game_lower" : "no_help_game_lower"),
                         text(room.Incremental ? "incremental_game_lower" : "non_incremental_game_lower")}});
    }
    _mode = mode;
    _title = title;
    _rooms.Set(std::move(rows));
    Q_EMIT roomsChanged();
}

void RiskyLobbyView::SetLesson(bool hasLesson) {
    _hasLesson = hasLesson;
    Q_EMIT roomsChanged();
}

void RiskyLobbyView::SetTimeLeft(const QString& time) {
    if (std::exchange(_timeLeft, time) != time)
        Q_EMIT timeLeftChanged();
}

void RiskyLobbyView::SetSearch(int room, bool isAsking) {
    _sought = room;
    _isAsking = isAsking;
    Q_EMIT searchChanged();
}

#include "moc_RiskyLobbyView.cpp"
