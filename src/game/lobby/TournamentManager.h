#pragma once

#include "game/connection/GameService.h"
#include "game/foundation/preferences/Prefs.h"
#include "game/lobby/TournamentRoomDetail.h"
#include "game/messages/TableMessages.h"
#include "game/player/LoginEvents.h"

class CurrentUser;

using TournamentRoomPtr = std::shared_ptr<TournamentRoomDetail>;

// The player's tournaments: which kinds are open, their rooms, and the run that the player has begun. It hears the
// server before any screen does, and goes on counting stages and losses while none is there.
class TournamentManager {
public:
    TournamentManager(LoginEvents& login, GameService& game, CurrentUser& user, Prefs& prefs);

    // The run that is open, also while its room is not known.
    int64_t ActiveRoomId() const { return _activeRoomId; }
    bool HasActiveRoom() const { return _activeRoomId > 0; }
    TournamentRoomPtr ActiveRoomDetail() const { return Find(_activeRoomId); }

    const std::vector<TournamentRoomPtr>& RoomDetails() const { return _rooms; } // while the player is there
    void SetRun(const TournamentDetail& run); // as the server tells it, when an answer has got lost
    std::vector<TournamentRoomPtr> RoomsOf(TournamentSelectionType selection) const;
    TournamentRoomPtr Find(int64_t roomId) const; // null for none

    // Who may enter: a kind of tournament opens at a level, or by tickets that the player has bought.
    bool IsOpen(TournamentSelectionType selection) const;
    bool IsLevelThresholdPassed(TournamentSelectionType selection) const;
    QString LockMessage(TournamentSelectionType selection) const;
    bool CanJoin(TournamentSelectionType selection) const; // no run of another kind is open
    void OnTicketPurchaseSucceeded(int64_t tickets);
    Event<> OnUpdatedJoinRestriction; // tickets may have opened a kind

    // What a room costs. Null for none.
    const TournamentJoinRestriction* GetTournament(int64_t roomId) const;
    const TournamentJoinRestriction* GetTournamentJoinRestriction(TournamentJoinRoomFeeType fee) const; // the first one
    int64_t GetTournamentEnterRoomFeeAmount(TournamentJoinRoomFeeType fee, int64_t roomId) const;       // 0 for none

    // The way back to a game: for ten minutes after the last one has begun, also after a new start of the client.
    void SetReconnectFlag();
    void ClearReconnectFlag();
    bool LastTournamentGameAvailable() const;

private:
    void OnLogin(const LoginResponse& login);
    void OnEntered(const TournamentEnterResponse& entered);
    void OnJoinedRoom(const TournamentJoinRoomResponse& joined);
    void OnJoinedTable(const TournamentJoinTableResponse& joined);
    void OnGameStarted(const TournamentGameStartResponse& start);
    void OnGameResult(const TournamentGameResultResponse& result);
    void OnTableLeft(const LeaveTableResponse& left);
    void OnRetried(const TournamentRetryResponse& retry);
    void SetProgress(const TournamentDetail& run);
    void SetWinCount(TournamentRoomDetail& room, int32_t count);
    const TournamentJoinRestriction* RestrictionOf(TournamentSelectionType selection) const;

    CurrentUser& _user;
    Prefs& _prefs;
    int64_t _activeRoomId = 0;
    std::vector<TournamentRoomPtr> _rooms;
    std::vector<TournamentJoinRestriction> _restrictions;
    int64_t _boughtTickets = 0;
    bool _isGameActive = false;
    bool _isLastLossCounted = false; // a result and the way out of a table may both tell of it

public:
    Lifetime lifetime;
};
