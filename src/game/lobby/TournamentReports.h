#pragma once

#include "game/lobby/GameReports.h"
#include "game/lobby/TournamentRoomDetail.h"
#include "game/player/analytics/AnalyticsEvent.h"

NAMED_ENUM(TournamentEventRetry, accept, success, other_fail, rejected, not_enough_money)
NAMED_ENUM(TournamentEventStartBid, ticket_amount_selected, entered_for_challenge, won_first_place, lose_first_place)

// Reports what a player does in the tournaments. A room goes by its own name, whatever the server calls it.
struct TournamentReports {
    static void OnOpened(const TournamentRoomDetail* room); // the lobby, with the room of an open run
    static void OnJoined(const TournamentRoomDetail& room, TournamentJoinRoomFeeType fee, int64_t amount,
                         bool isSure); // or has only been asked
    static void OnPlayPressed(const TournamentRoomDetail& room) { Track(room, "play"); }
    static void OnCancelPressed(const TournamentRoomDetail& room) { Track(room, "cancel_play"); }
    static void OnGameStarted(const TournamentRoomDetail& room) { Track(room, "game_start"); }
    static void OnGameEnded(const TournamentRoomDetail& room, GameEndState state);
    static void OnRetry(const TournamentRoomDetail& room, TournamentEventRetry what, int32_t fee);
    static void OnRewardClaimed(const TournamentRoomDetail& room);

    // At the table.
    static void OnBid(const TournamentRoomDetail& room, TournamentEventStartBid what, int32_t tickets);
    static void OnFirstTurn(const TournamentRoomDetail& room, TournamentEventStartBid what, int32_t tickets,
                            const User& user); // with the balances that are left
    static void OnTableBegan(const TournamentRoomDetail& room, const GameData& table, int64_t gameId);
    static void OnTableEnded(const TournamentRoomDetail& room, const GameData& table, int64_t gameId,
                             GameEndState state);

private:
    static AnalyticsEvent EventOf(const TournamentRoomDetail& room, const char* phylum);
    static AnalyticsEvent EventOf(const TournamentRoomDetail& room, const GameData& table, int64_t gameId);
    static void Track(const TournamentRoomDetail& room, const char* phylum);
};
