#include "game/lobby/TournamentReports.h"

#include "game/player/analytics/Analytics.h"
#include "sdk/core/Saturated.h"

AnalyticsEvent TournamentReports::EventOf(const TournamentRoomDetail& room, const char* phylum) {
    return {.Counter = "tournament",
            .Attribute = QString::number(room.TournamentCount()),
            .Kingdom = room.Name(),
            .Phylum = phylum,
            .Class = QString::number(room.WinCount()),
            .Genus = Analytics::GetUserInfo()};
}

void TournamentReports::Track(const TournamentRoomDetail& room, const char* phylum) {
    AnalyticsEvent event = EventOf(room, phylum);
    event.Family = QString::number(room.LossCount());
    Analytics::Track(event);
}

void TournamentReports::OnOpened(const TournamentRoomDetail* room) {
    AnalyticsEvent event{.Counter = "tournament", .Phylum = "ping", .Genus = Analytics::GetUserInfo()};
    if (room) {
        event.Kingdom = room->Name();
        event.Attribute = QString::number(room->TournamentCount());
    }
    Analytics::Track(event);
}

void TournamentReports::OnJoined(const TournamentRoomDetail& room, TournamentJoinRoomFeeType fee, int64_t amount,
                                 bool isSure) {
    AnalyticsEvent event = EventOf(room, isSure ? "join_success" : "join_click");
    event.Class = "";
    event.Family = EventUnit().Add(NameOf(fee)).Add(amount);
    Analytics::Track(event);
}

void TournamentReports::OnGameEnded(const TournamentRoomDetail& room, GameEndState state) {
    AnalyticsEvent event = EventOf(room, "game_end");
    event.Family = EventUnit().Add(NameOf(state)).Add(room.LossCount());
    Analytics::Track(event);
}

void TournamentReports::OnRetry(const TournamentRoomDetail& room, TournamentEventRetry what, int32_t fee) {
    AnalyticsEvent event = EventOf(room, "retry");
    event.Family = NameOf(what);
    event.Value = fee;
    Analytics::Track(event);
}

void TournamentReports::OnRewardClaimed(const TournamentRoomDetail& room) {
    AnalyticsEvent event = EventOf(room, "tournament_end");
    event.Family = QString::number(room.ActiveReward());
    Analytics::Track(event);
}

// --- At the table

void TournamentReports::OnBid(const TournamentRoomDetail& room, TournamentEventStartBid what, int32_t tickets) {
    AnalyticsEvent event = EventOf(room, "bet_for_first_place");
    event.Family = NameOf(what);
    event.Value = tickets;
    Analytics::Track(event);
}

void TournamentReports::OnFirstTurn(const TournamentRoomDetail& room, TournamentEventStartBid what, int32_t tickets,
                                    const User& user) {
    AnalyticsEvent event = EventOf(room, "bet_for_first_place");
    event.Family = NameOf(what);
    event.Value = tickets;
    event.Genus =
        EventUnit().Add(user.Chips).Add(Saturated::Difference<int64_t>(user.Tickets, tickets)).Add(user.Level);
    Analytics::Track(event);
}

AnalyticsEvent TournamentReports::EventOf(const TournamentRoomDetail& room, const GameData& table, int64_t gameId) {
    return {.Attribute = QString::number(gameId),
            .Kingdom = "event",
            .Phylum = room.Name(),
            .Family =
                GameReports::SettingsUnit(table.MaxRound, table.IsHelpGame, table.IsIncrementGame, table.IsTeamGame),
            .Genus = Analytics::GetUserInfo()};
}

void TournamentReports::OnTableBegan(const TournamentRoomDetail& room, const GameData& table, int64_t gameId) {
    AnalyticsEvent event = EventOf(room, table, gameId);
    event.Counter = "game_start";
    event.Class = "play";
    event.Value = room.ActiveReward();
    Analytics::Track(event);
}

void TournamentReports::OnTableEnded(const TournamentRoomDetail& room, const GameData& table, int64_t gameId,
                                     GameEndState state) {
    AnalyticsEvent event = EventOf(room, table, gameId);
    event.Counter = "game_end";
    event.Class = NameOf(state);
    Analytics::Track(event);
}
