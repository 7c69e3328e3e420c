#pragma once

#include "game/messages/TournamentMessages.h"
#include "sdk/core/FrameClock.h"

NAMED_ENUM(TournamentRoomType, Amateur, Professional, Veteran, Experienced)
NAMED_ENUM(TournamentTrophyType, None, Bronze, Silver, Gold)

// The kinds of tournaments. Each has four rooms.
NAMED_ENUM(TournamentSelectionType, SoloInc, SoloNoInc, Team)

// A tournament room as the player sees it: the server's words, how far the player has come, and when it is open.
class TournamentRoomDetail {
public:
    explicit TournamentRoomDetail(TournamentRoom room);

    // The number of a room says what it is.
    static bool IsKnown(int64_t roomId);
    static TournamentSelectionType SelectionOf(int64_t roomId);
    static TournamentRoomType TypeOf(int64_t roomId);

    const TournamentRoom& Room() const { return _room; }
    int64_t RoomId() const { return _room.RoomId; }
    TournamentRoomType RoomType() const { return TypeOf(_room.RoomId); }
    TournamentSelectionType Selection() const; // as the server wants it shown
    const char* Name() const;                  // for reports
    int32_t StageCount() const;

    // The run of the player. `WinCount` is the stage on which the player stands, from 1.
    void SetTournamentProgressDetail(const TournamentDetail& run);
    void SetTournamentProgressDetail(const TournamentJoinRoomResponse& joined); // a declined retry stays declined
    int32_t WinCount() const { return std::clamp(_run.WinCount, 1, StageCount()); }
    int32_t LossCount() const { return std::clamp(_run.LossCount, 0, std::max(_room.MaxLossCount, 0)); }
    int32_t TournamentCount() const { return std::max(_run.TournamentCount, 1); } // runs that the player has begun here
    void SetWinCount(int32_t count) { _run.WinCount = count; }
    void SetLossCount(int32_t count) { _run.LossCount = std::max(count, 0); }
    void SetRetryCounts(int32_t atThisStage, int32_t total);
    void BeginStage() { _run.RetryCount = 0; } // which has prices of its own
    void Expire() { _run.Expired = true; }
    void OnPassRetry() { _run.RetryPassed = true; }
    bool ShowLastLoss = false; // the player has not seen it yet

    int64_t AwardOf(int32_t stage) const;
    int64_t ActiveReward() const { return _run.WinCount < 1 ? _room.MinAward : AwardOf(WinCount()); }
    TournamentTrophyType TrophyType() const;
    int32_t RetryFee() const; // tickets; 0 if there is no other try
    bool OnGoing() const;
    bool RetryAvailable() const;
    bool Finished() const;
    bool WinsCup() const { return Finished() && TrophyType() != TournamentTrophyType::None; }
    bool Expired() const { return _run.Expired; }

    bool HasTimes() const { return _room.TimelyRoom && _room.RoomTimeInfo; } // or is it always open?
    // Seconds; -1 for a time that is over or was never given.
    int64_t RemainingTimeToEnd() const;
    int64_t RemainingTimeToNextEvent() const;
    int64_t NextEventDuration() const; // stands still until that event begins
    bool IsOpen() const;
    int64_t RemainingTimeOfRun() const; // in the event in which it was begun

private:
    using Time = std::optional<std::chrono::milliseconds>;

    bool HasNextEventBegun() const;
    void NoteEvent() { _isInNextEvent = RemainingTimeToEnd() < 1 && NextEventDuration() > 0; }

    TournamentRoom _room;
    TournamentDetail _run;
    Time _end;
    Time _next;
    Time _nextEnd;
    std::chrono::seconds _nextLength{};
    bool _isInNextEvent = false;
};
