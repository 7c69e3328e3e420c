#include "screens/risky/RiskyLobbyView.h"

#include "game/foundation/util/Formats.h"
#include "game/lobby/RoomRules.h"
#include "game/lobby/RoomTexts.h"

void RiskyLobbyView::UpdateRooms(const QString& mode, const QString& title, const std::vector<RiskyRoom>& rooms) {
    std::vector<RiskyRoomRow> rows;
    for (const RiskyRoom& room : rooms) {
        const int32_t most = RoomRules::MinBet(room);
        rows.push_back(
            {room.Name, Formats::DecimalFormat(room.Bet), Formats::DecimalFormat(room.MinChips),
             most == 0 ? "" : Formats::DecimalFormat(most),
             RoomTexts::SettingsOf(
                 {.Help = room.Help, .Inc = room.Incremental, .Team = room.Team, .MaxRound = room.MaxRound})});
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
