#include "game/lobby/TournamentRoomDetail.h"

#include "sdk/core/Saturated.h"

namespace {

constexpr int32_t usualStages = 12;
constexpr int32_t mostStages = 20; // that a ladder can show
constexpr int64_t longestEvent = 10LL * 365 * 24 * 60 * 60;

struct Identity {
    int64_t RoomId;
    TournamentSelectionType Selection;
    TournamentRoomType Type;
    const char* Name;
};

constexpr std::array identities{
    Identity{26, TournamentSelectionType::SoloNoInc, TournamentRoomType::Experienced, "Tecrubeliler"},
    Identity{27, TournamentSelectionType::SoloNoInc, TournamentRoomType::Veteran, "Veteranlar"},
    Identity{28, TournamentSelectionType::SoloNoInc, TournamentRoomType::Amateur, "Amatorler"},
    Identity{29, TournamentSelectionType::Team, TournamentRoomType::Amateur, "Esli Amatorler"},
    Identity{30, TournamentSelectionType::Team, TournamentRoomType::Experienced, "Esli Tecrubeliler"},
    Identity{31, TournamentSelectionType::Team, TournamentRoomType::Veteran, "Esli Veteranlar"},
    Identity{32, TournamentSelectionType::SoloNoInc, TournamentRoomType::Professional, "Profesyoneller"},
    Identity{33, TournamentSelectionType::Team, TournamentRoomType::Professional, "Esli Profesyoneller"},
    Identity{34, TournamentSelectionType::SoloInc, TournamentRoomType::Experienced, "Tecrubeliler"},
    Identity{35, TournamentSelectionType::SoloInc, TournamentRoomType::Veteran, "Veteranlar"},
    Identity{36, TournamentSelectionType::SoloInc, TournamentRoomType::Amateur, "Amatorler"},
    Identity{37, TournamentSelectionType::SoloInc, TournamentRoomType::Professional, "Profesyoneller"}};

const Identity& IdentityOf(int64_t roomId) {
    const auto found = std::ranges::find(identities, roomId, &Identity::RoomId);
    if (found == identities.end())
        throw std::out_of_range("Invalid tournament room id " + std::to_string(roomId));
    return *found;
}

int64_t SecondsLeft(const std::optional<std::chrono::milliseconds>& time) {
    const auto rest = time ? *time - FrameClock::Instance().Now() : -1ms;
    return rest < 0ms ? -1 : std::chrono::ceil<std::chrono::seconds>(rest).count(); // the last one counts in full
}

} // namespace

TournamentRoomDetail::TournamentRoomDetail(TournamentRoom room) : _room(std::move(room)) {
    if (!HasTimes())
        return;
    const auto now = FrameClock::Instance().Now();
    const auto after = [&](int64_t seconds) {
        return seconds < 1 ? Time() : now + std::chrono::seconds(std::min(seconds, longestEvent));
    };
    _end = after(_room.RoomTimeInfo->RemainingTimeToEnd);
    _next = after(_room.RoomTimeInfo->RemainingTimeToNextEvent);
    if (_room.RoomTimeInfo->NextEventDuration < 1)
        return;
    _nextLength = std::chrono::seconds(std::min(_room.RoomTimeInfo->NextEventDuration, longestEvent));
    _nextEnd = std::max(_end.value_or(now), _next.value_or(now)) + _nextLength;
}

bool TournamentRoomDetail::IsKnown(int64_t roomId) {
    return std::ranges::find(identities, roomId, &Identity::RoomId) != identities.end();
}

TournamentSelectionType TournamentRoomDetail::SelectionOf(int64_t roomId) { return IdentityOf(roomId).Selection; }

TournamentRoomType TournamentRoomDetail::TypeOf(int64_t roomId) { return IdentityOf(roomId).Type; }

const char* TournamentRoomDetail::Name() const { return IdentityOf(_room.RoomId).Name; }

TournamentSelectionType TournamentRoomDetail::Selection() const {
    return _room.Team          ? TournamentSelectionType::Team
           : _room.Incremental ? TournamentSelectionType::SoloInc
                               : TournamentSelectionType::SoloNoInc;
}

int32_t TournamentRoomDetail::StageCount() const {
    return _room.LevelCount < 1 ? usualStages : std::min(_room.LevelCount, mostStages);
}

// --- The run

void TournamentRoomDetail::SetTournamentProgressDetail(const TournamentDetail& run) {
    _run = run;
    NoteEvent();
}

void TournamentRoomDetail::SetTournamentProgressDetail(const TournamentJoinRoomResponse& joined) {
    const bool hasPassed = _run.RetryPassed;
    if (joined.TournamentDetail)
        _run = *joined.TournamentDetail;
    _run.RoomAwards = joined.RoomAwards;
    _run.RetryPassed = hasPassed;
    NoteEvent();
}

void TournamentRoomDetail::SetRetryCounts(int32_t atThisStage, int32_t total) {
    _run.RetryCount = atThisStage;
    _run.TotalRetryCount = total;
}

int64_t TournamentRoomDetail::AwardOf(int32_t stage) const {
    if (_run.RoomAwards.empty())
        return _room.MinAward;
    return _run.RoomAwards[std::clamp<size_t>(std::max(stage, 1), 1, _run.RoomAwards.size()) - 1].Award;
}

TournamentTrophyType TournamentRoomDetail::TrophyType() const {
    const int32_t missing = Saturated::Difference(StageCount(), WinCount());
    return missing == 0   ? TournamentTrophyType::Gold
           : missing == 1 ? TournamentTrophyType::Silver
           : missing == 2 ? TournamentTrophyType::Bronze
                          : TournamentTrophyType::None;
}

int32_t TournamentRoomDetail::RetryFee() const {
    const bool isLimited = _room.MaxRetryCount >= 1;
    if (!_room.IsRetryAvailable || (isLimited && _run.TotalRetryCount >= _room.MaxRetryCount))
        return 0;
    const auto fee = std::ranges::find(_room.RetryFees, WinCount(), &::RetryFee::Level);
    if (fee == _room.RetryFees.end() || _run.RetryCount < 0 || _run.RetryCount >= std::ssize(fee->Tries))
        return 0;
    return fee->Tries[_run.RetryCount];
}

bool TournamentRoomDetail::OnGoing() const {
    return TrophyType() != TournamentTrophyType::Gold && _run.LossCount < _room.MaxLossCount;
}

bool TournamentRoomDetail::RetryAvailable() const {
    return _run.LossCount >= _room.MaxLossCount && RetryFee() >= 1 && !_run.RetryPassed;
}

bool TournamentRoomDetail::Finished() const { return OnGoing() || RetryAvailable() ? _run.Expired : true; }

// --- Its times

int64_t TournamentRoomDetail::RemainingTimeToEnd() const { return SecondsLeft(_end); }

int64_t TournamentRoomDetail::RemainingTimeToNextEvent() const { return SecondsLeft(_next); }

bool TournamentRoomDetail::HasNextEventBegun() const {
    return _nextEnd && *_nextEnd - _nextLength <= FrameClock::Instance().Now();
}

int64_t TournamentRoomDetail::NextEventDuration() const {
    return HasNextEventBegun() ? SecondsLeft(_nextEnd) : _nextLength > 0s ? _nextLength.count() : -1;
}

bool TournamentRoomDetail::IsOpen() const {
    return !_room.TimelyRoom || RemainingTimeToEnd() > 0 || (HasNextEventBegun() && NextEventDuration() > 0);
}

int64_t TournamentRoomDetail::RemainingTimeOfRun() const {
    return _isInNextEvent ? NextEventDuration() : RemainingTimeToEnd();
}
