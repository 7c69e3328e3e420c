#pragma once

#include "game/lobby/GameReports.h"
#include "game/lobby/TournamentRoomDetail.h"
#include "game/player/analytics/AnalyticsEvent.h"

NAMED_ENUM(TournamentEventRetry, accept, success, other_fail, rejected, not_enough_money)

// Reports what a player does in the tournaments. A room goes by its own name, whatever the server calls it.
struct TournamentReports {
    static void OnOpened(const TournamentRoomDetail* room); // the lobby, with the room of an open run
    static void OnJoined(const TournamentRoomDetail& room, TournamentJoinRoomFeeType fee, int64_t amount,
                         bool isSure); // or only asked for
    static void OnPlayPressed(const TournamentRoomDetail& room) { Track(room, "play"); }
    static void OnCancelPressed(const TournamentRoomDetail& room) { Track(room, "cancel_play"); }
    static void OnGameStarted(const TournamentRoomDetail& room) { Track(room, "game_start"); }
    static void OnGameEnded(const TournamentRoomDetail& room, GameEndState state);
    static void OnRetry(const TournamentRoomDetail& room, TournamentEventRetry what, int32_t fee);
    static void OnRewardClaimed(const TournamentRoomDetail& room);

private:
    static AnalyticsEvent EventOf(const TournamentRoomDetail& room, const char* phylum);
    static void Track(const TournamentRoomDetail& room, const char* phylum);
};
